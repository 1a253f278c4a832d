#pragma once

#include <map>
#include <vector>

#include "module/common/payroll_items.h"
#include "platform/runtime/date_time.h"
#include "platform/runtime/text.h"

class TDataSet;

// Places in the lines query: those that are read one by one, and, behind all numbered ones, those of new laws.
enum LinesQueryColumn {
    At_TIP = 1,
    At_SIRA_NO,
    At_DEGER,
    At_TUTAR,
    At_KYKM_ADI = 19,
    At_IND_DILEK = 29,
    At_ISCI_MEMUR = 49,
    At_ISCI = 51,
    At_MEMUR,
    At_KUL_NUMERIC_4 = 55,
    At_YIL,
    At_AY,
    At_FYEDEK1 = 59,
    At_CYEDEK2,
    At_FYEDEK2,
    At_NETI,
    At_KES_KUM_AY = 123,
    At_I_YEDEK1 = 125,
    At_IYEDEK1 = 139,
    At_K6111_GM10_TERKIN = 144,
    At_C_YEDEK1 = 148,
    At_ETUTAR = 151,
    At_K4447_GM19_TERKIN = 170,
    At_K4447_GM19_TERKIN_HARIC = 174,
    At_K4447_M30_TERKIN = 198,
    At_K4447_M30_DAHIL = 201,
    LastNumberedColumn = 208,
#define ONLY_NEW_LAWS
#define LAW(tick, remissions) At_##tick, remissions
#define TIMED_LAW(tick, remissions) At_##tick, At_##tick##_TARIH, At_##tick##_SURE, remissions
#define REMISSION(amount, carried, ...) At_##carried,
#include "module/engine/incentives/laws.inc"
    AllColumns
};

// Everything that the gross-to-net calculation needs of one employee-month, read once from the payroll tables.

#define AMOUNT(name, column) double name = 0;
#define CARRIED AMOUNT
#define FLAG(name, column) bool name = false;
#define LETTER(name, column, empty) char name = 0;
#define COUNT(name, column) int name = 0;
#define DATE(name, column) TDateTime name = 0;
#define TEXT(name, column, length) QString name;
#define PLAIN(type, name) type name{};

struct Brut2NetMasR {
#include "module/engine/calculation/brut2net_mas_fields.inc"
};

struct Brut2NetTraR {
#include "module/engine/calculation/brut2net_tra_fields.inc"
};

#undef AMOUNT
#undef CARRIED
#undef FLAG
#undef LETTER
#undef COUNT
#undef DATE
#undef TEXT
#undef PLAIN

// The inputs of one employee-month with its payroll lines. Whoever calculates the same month many times loads
// them once and hands them to the engine again; the engine writes into them as CalculateBrut2Net tells.
struct Brut2NetInputs {
    Brut2NetMasR mas;
    std::vector<Brut2NetTraR> lines;
};

// Something of each employee, by his number; the database takes "a1" and "A1 " for the same.
struct InDatabaseOrder {
    bool operator()(const QString& a, const QString& b) const { return CompareAsDatabase(a, b) < 0; }
};
template <class Value>
using ByEmployee = std::map<QString, Value, InDatabaseOrder>;

// The lines query has some 200 columns, most of them alike in all lines of the employee-month. A statement may have
// just those that one of the two readers needs.
enum class InputColumns { All, OfMonth, OfLine };
// Their positions among all columns, in the statement's order.
const std::vector<int>& PositionsOf(InputColumns columns);

// Both read the current row. `netToGross` keeps 30 working days for wages that are not monthly.
void FillBrut2NetMasR(const TDataSet& row, InputColumns columns, Brut2NetMasR& mas, bool netToGross,
                      double companyDailyHours);
void FillBrut2NetTraR(const TDataSet& row, InputColumns columns, Brut2NetTraR& line);
