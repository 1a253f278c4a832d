#pragma once

#include <qobjectdefs.h>

#include <array>
#include <vector>

#include "platform/runtime/text.h"

// Types that form resources and scripts use by their names.
namespace SessionTypes {
Q_NAMESPACE

enum TDataBaseType { dtMsSQL = 0, dtReserved = 1, dtOracle = 2, dtAS400 = 3 };
Q_ENUM_NS(TDataBaseType)

// The kinds of number, such as quantity, rate, amount and price. Each has its own number of decimals.
enum TZDSType {
    zdstNone = 0,
    zdstMiktar = 1,
    zdstOran = 2,
    zdstTutar = 3,
    zdstDovTutar = 4,
    zdstFirmaDovTut = 5,
    zdstFiyat = 6,
    zdstKur = 7,
    zdstDovFiyat = 8,
};
Q_ENUM_NS(TZDSType)

}  // namespace SessionTypes
using namespace SessionTypes;

// The product line of a session.
enum TZelvarProgram {
    npProf = 0,
    npDemirbas = 1,
    npMirvalen = 2,
    npIsletme = 3,
    npMuhPaket = 4,
    npZDI = 5,
    npYedek2 = 6,
    npYedek3 = 7,
    npYedek4 = 8,
    npZelvar = 9,
};

enum TZelvarCulture {
    ncTurkey = 0,
    ncEnglish = 1,
    ncIran = 2,
    ncRussian = 3,
    ncAzeri = 4,
    ncUkrayna = 5,
    ncEgypt = 6,
};

enum TZelvarAppEnv { naeWindows = 0, naeWEB = 1, naeConsole = 2 };
enum TZelvarApplicationType { natDefaultApp = 0, natZelOpenXNative = 1, natZelOpenXRest = 2 };
enum TOperatingSystem { osWindows = 0, osLinux = 1, osUnix = 2, osReserved1 = 3, osReserved2 = 4 };
enum TLookUpType { lutDefault = 0, lutNoSort = 1, lutLikeDOS = 2 };

using TZDSVal = std::array<qint16, 9>;  // number of decimals for each TZDSType
constexpr TZDSVal DefaultDecimals = {0, 2, 2, 2, 2, 8, 5, 5, 2};

// Keys from which the databases' passwords are derived: one for each product line, and the last one for the shared
// database.
using TZelDBKeys = std::array<QString, 10>;

// The program that the host's program manager runs.
struct TZPMInternal {
    int ZPMModNo = 0;
    bool ZPMActive = false;
    int ZPMModHandle = 0;
    int ZPMExecModNo = 0;
    int ZPMExecProgNo = 0;
    bool CanRunZPM = false;
    int ExecutorHandle = 0;
};

// Statements for a new connection, with the values of their parameters (":X").
struct SessionInstructions {
    struct Parameter {
        QString name;
        QString value;
    };
    QString text;
    std::vector<Parameter> parameters;
};
