#pragma once

#include <memory>

#include "module/common/months.h"
#include "module/common/workplace_number.h"

// The data of an entry or exit that is declared to SGK. The XML file, the spreadsheet and the request to SGK's service
// are all made from these records.

struct NotifyingWorkplace {
    CompanyMonth month;
    QString registrationNumber, subcontractor, title, address;  // in the format of the XML file
    QString fSecurNr;                                           // SGK's number of the workplace, all 26 characters
    QString csgbCode;                                           // the labour ministry's code for the line of business
    std::optional<PortalCredentials> credentials;
};

struct EmploymentRecord {
    std::shared_ptr<const NotifyingWorkplace> workplace;
    QString sicilNo;
    TDateTime date = 0;
    QString tcKimlikNo, adi, soyadi, meslekKodu;
    // Only for a transfer within the same employer: the SGK number of the workplace that the employee comes from or
    // goes to.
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

// Earnings and missing days in the month of an exit or in the month before it.
struct ExitPeriod {
    QString documentKind;  // empty if the employee wasn't on that month's payroll
    double wage = 0, bonus = 0;
    double missingDays = 0;
    QString missingReason = u"0"_s;
    bool lacksLedgerCard = false;  // earnings unknown: he worked in the month, but it has no ledger card
};

struct zelSrvEmpOutRec : EmploymentRecord {
    QString ayrilisNeden;
    ExitPeriod previous, current;
};

// SGK's code for the duty "worker", which is declared for every employee.
constexpr QStringView WorkerDutyCode = u"02";

inline QString YesOrNoLetter(bool yes) { return yes ? u"E"_s : u"H"_s; }
// Returns SGK's code for the insurance status on an employee's card.
inline int InsuranceKind(char status) { return status == 'E' ? 8 : status == 'C' ? 7 : status == 'Y' ? 12 : 0; }
