#pragma once

#include <memory>

#include "module/common/months.h"
#include "module/common/workplace_number.h"

// What the institution is told when an employee enters or leaves. The XML file, the spreadsheet and the service's
// request are all made from these.

struct NotifyingWorkplace {
    CompanyMonth month;
    QString registrationNumber, subcontractor, title, address;  // as the XML has them
    QString fSecurNr;                                           // all 26 characters
    QString csgbCode;                                           // the ministry's line of business
    std::optional<PortalCredentials> credentials;
};

struct EmploymentRecord {
    std::shared_ptr<const NotifyingWorkplace> workplace;
    QString sicilNo;
    TDateTime date = 0;
    QString tcKimlikNo, adi, soyadi, meslekKodu;
    // The number of the same employer's workplace from which he comes, or to which he goes.
    std::optional<QString> transferWorkplaceNumber;
};

struct zelSrvEmpInRec : EmploymentRecord {
    int sigTur = 0;  // 0 all branches, 7 apprentice, 8 pensioner, 12 foreigner
    bool isDisabled = false;
    QString esHukumlu;  // "E" or "H"
    bool isPartTime = false;
    int az30Gun = 0;
    int ogrKodu = 0;
};

// The month of an exit, or the one before it.
struct ExitPeriod {
    QString documentKind;  // empty for a month in which he wasn't on the payroll
    double wage = 0, bonus = 0;
    double missingDays = 0;
    QString missingReason = u"0"_s;
    bool lacksLedgerCard = false;  // he worked in it, and nothing tells what he earned
};

struct zelSrvEmpOutRec : EmploymentRecord {
    QString ayrilisNeden;
    ExitPeriod previous, current;
};

// Everybody is declared as a worker.
constexpr QStringView WorkerDutyCode = u"02";

inline QString YesOrNoLetter(bool yes) { return yes ? u"E"_s : u"H"_s; }
// Of an insurance status.
inline int InsuranceKind(char status) { return status == 'E' ? 8 : status == 'C' ? 7 : status == 'Y' ? 12 : 0; }
