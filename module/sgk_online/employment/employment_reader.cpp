/*
 * Reads the employees' cards from the database and builds the entry and exit records from them.
 * ReadEntries and ReadExits each wrap the selection in a larger statement that names the cards E.
 * ForEachCard sorts it, fills the shared part of a record and passes this to a function that adds
 * what only an entry or only an exit has. Workplace data and transfers are loaded once for each
 * company, which works because the rows arrive grouped by company. For exits, the earnings of the
 * month before come from closed months, while those of the exit month are calculated.
 */
#include "module/sgk_online/employment/employment_reader.h"

#include <QHash>

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/employment/premium_months.h"

namespace {

// Decides which date of the card is declared and which side of a transfer is the own company.
enum class Direction { In, Out };

// Makes the 26 characters from 23 and a three-digit subcontractor: "7" gives "007" and an empty
// one "000". Without the first part the result stays empty, so that CheckPerson can tell a missing
// number from a malformed one.
QString AppendSubcontractorNumber(const QString& first23Characters, const WorkplaceNumber& number) {
    if (first23Characters.trimmed().isEmpty()) return {};
    return first23Characters + number.subcontractor.trimmed().rightJustified(3, u'0');
}

NotifyingWorkplace ReadWorkplace(const CompanyMonth& month) {
    TXQuery company(nullptr);
    company.RecSQL(CompanyOfMonthSql(month.company, month.year, month.month));
    const WorkplaceNumber number(company);
    const int lineOfBusiness = Text(company, u"ISKODU").toInt();
    return {.month = month,
            .registrationNumber = PaddedRegistrationNumber(number),
            .subcontractor = SubcontractorNumber(number),
            .title = Text(company, u"UNVAN").left(250),
            .address = WorkplaceAddress(company).left(200),
            .fSecurNr = AppendSubcontractorNumber(number.TextForBoxes().left(23), number),
            .csgbCode = QString::number(lineOfBusiness).rightJustified(lineOfBusiness > 0 ? 2 : 1, u'0'),
            .credentials = ParsePortalCredentials(PortalCredentialsText(month.company))};
}

// Transfers between two workplaces of the same employer, from one day to the next. The key is employee and date, the
// value is the SGK number of the other workplace.
using Transfers = QHash<std::pair<QString, TDateTime>, QString>;

// N is the entry and O the exit that it continues. %2 is the own side and %3 the other one, so for
// entries S describes the workplace that the employee left, and for exits the one that he went to.
Transfers ReadTransfers(const QString& company, Direction direction) {
    const bool isIn = direction == Direction::In;
    Transfers transfers;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT %2.SICILNO, N.GIRISTAR, O.CIKISTAR, S.SSK_SEKTOR, S.SSK_MESLEK, S.SSK_SUBE, S.SSK_DOSYANO, "
                  u"S.SSK_IL, "
                  "S.SSK_ILCE, S.SSK_NO, S.TASERON, S.V_HESAPNO, C.V_HESAPNO OWN_TAX_NUMBER FROM TBLGIRCIK N "
                  "JOIN TBLGIRCIK O ON O.ISYERI = N.ESKI_ISYERI AND O.SICILNO = N.ESKI_SICILNO "
                  "JOIN TBLSIRKET C ON C.ISYERI = %2.ISYERI JOIN TBLSIRKET S ON S.ISYERI = %3.ISYERI "
                  "WHERE %2.ISYERI = %1 AND O.AYRILIS_KODU = '16'",
                  company, Raw(isIn ? u"N"_s : u"O"_s), Raw(isIn ? u"O"_s : u"N"_s)))) {
        const TDateTime entry = row.FieldByName(u"GIRISTAR")->AsDateTime();
        const TDateTime exit = row.FieldByName(u"CIKISTAR")->AsDateTime();
        // An exit on the 14th and an entry on the 15th match; a gap of one more day doesn't. Equal
        // tax numbers show that both workplaces have the same employer.
        if (entry != exit + 1 || Text(row, u"V_HESAPNO").trimmed() != Text(row, u"OWN_TAX_NUMBER").trimmed()) continue;
        const WorkplaceNumber other(row);
        // The key holds the date that is being declared, because ForEachCard looks it up with the
        // record's date.
        transfers[{Text(row, u"SICILNO"), isIn ? entry : exit}] =
            AppendSubcontractorNumber(other.RegistryWithCheckDigits(), other);
    }
    return transfers;
}

// Reads the data that entries and exits share, and passes it to `work` together with the employee's row.
void ForEachCard(const EmploymentSelection& selection, Direction direction, const QString& select,
                 const std::function<void(const TDataSet&, EmploymentRecord)>& work) {
    std::shared_ptr<const NotifyingWorkplace> workplace;
    Transfers transfers;
    // ISYERI must stay the first column. Only one company is held at a time, and ReadExits also
    // relies on all rows of a company sharing one workplace object.
    const QString order = u" ORDER BY E.ISYERI, E.SSKBELGE, E.SSKKANUN, "_s + SortingColumns(selection.sorting);
    ForEachSelectedEmployee(select + order, selection.show, [&](const TDataSet& row) {
        if (const QString company = Text(row, u"ISYERI"); !workplace || workplace->month.company != company) {
            workplace = std::make_shared<NotifyingWorkplace>(ReadWorkplace({selection.month, company}));
            transfers = ReadTransfers(company, direction);
        }
        EmploymentRecord record{
            .workplace = workplace,
            .sicilNo = Text(row, u"SICILNO").trimmed(),
            .date = row.FieldByName(direction == Direction::In ? u"GIRISTARIHI"_s : u"CIKISTARIHI"_s)->AsDateTime(),
            .tcKimlikNo = Text(row, u"TCKIMLIK").trimmed(),
            .adi = Text(row, u"ADI").trimmed(),
            .soyadi = Text(row, u"SOYADI").trimmed(),
            .meslekKodu = Text(row, u"MESLEGI")};
        // The lookup uses the untrimmed SICILNO, as ReadTransfers does for its keys;
        // record.sicilNo is trimmed and could miss.
        if (const auto found = transfers.constFind({Text(row, u"SICILNO"), record.date}); found != transfers.cend())
            record.transferWorkplaceNumber = *found;
        work(row, std::move(record));
    });
}

// Letters not listed here give 0, which EducationText shows with its first text.
int EducationCode(char schooling) {
    switch (schooling) {
        case 'I': return 2;
        case 'O': return 3;
        case 'L': return 4;
        case 'S':
        case 'Y': return 5;
        case 'U': return 6;
        case 'D': return 7;
        default: return 0;
    }
}

// With a wage of 1000 and a total of 1300, a separated bonus gives 1000 and 300; otherwise the
// wage is 1300 and the bonus 0. Without figures the amounts and days stay 0.
ExitPeriod ToExitPeriod(const std::optional<PremiumMonth>& figures, const QString& documentKind, bool separatesBonus) {
    ExitPeriod period{documentKind};
    if (!figures) return period;
    period.wage = RoundAmount(separatesBonus ? figures->wage : figures->total);
    if (separatesBonus) period.bonus = std::max(RoundAmount(figures->total - figures->wage), 0.0);
    period.missingDays = figures->missing.days;
    // Without missing days the reason keeps its initial "0", since HasWrongMissingDayReason
    // rejects a reason that has no days.
    if (period.missingDays > 0) period.missingReason = figures->missing.reason;
    return period;
}

}  // namespace

QString EmploymentSelection::CardsSql() {
    return u"SELECT ISYERI, SICILNO, YIL, AY, ADI, SOYADI, SSKNO, TASARRUFNO, EMEKLINO, SSKDURUM, GIRISTARIHI, "
           u"CIKISTARIHI, "
           "SSKBELGE, SSKKANUN, TCKIMLIK, MESLEGI, SAKATLIKDERECE, B_YEDEK1, ISTIHDAMTIPI2, KISMIGUN "
           "FROM SICILAYOTRBORDRO SICILAYOTR WHERE 1=1"_s;
}

std::vector<zelSrvEmpInRec> ReadEntries(const EmploymentSelection& selection) {
    std::vector<zelSrvEmpInRec> entries;
    // The inner join leaves out a card that has no row in SICIL.
    const QString select =
        Sql(u"SELECT E.*, K.TAHSILI FROM (%1) E JOIN SICIL K ON K.ISYERI = E.ISYERI AND K.SICILNO = E.SICILNO",
            Raw(selection.cardsSql));
    ForEachCard(selection, Direction::In, select, [&](const TDataSet& row, EmploymentRecord record) {
        zelSrvEmpInRec& entry = entries.emplace_back(zelSrvEmpInRec{std::move(record)});
        entry.sigTur = InsuranceKind(Letter(row, u"SSKDURUM", 'N'));
        entry.isDisabled = Count(row, u"SAKATLIKDERECE") != 0;
        entry.esHukumlu = Text(row, u"B_YEDEK1");
        // Every value except "F" counts as part-time, and only then is the number of days read.
        entry.isPartTime = Text(row, u"ISTIHDAMTIPI2") != u"F";
        entry.az30Gun = entry.isPartTime ? Count(row, u"KISMIGUN") : 0;
        entry.ogrKodu = EducationCode(Letter(row, u"TAHSILI", '-'));
    });
    return entries;
}

std::vector<zelSrvEmpOutRec> ReadExits(const EmploymentSelection& selection) {
    const YearMonth now = selection.month, before = now.Shifted(-1);
    // The month of the exit decides this for both periods, also when the month before would give
    // another answer.
    const bool separatesBonus = TK5510M80::DoGetIsK5510M80After062010(now.year, now.month);
    // MAX yields a single exit code even if several rows have the same exit date. The left join
    // keeps employees without a card in the month before; their ONCEKI_BELGE is empty.
    const QString select =
        Sql(u"SELECT E.*, (SELECT MAX(G.AYRILIS_KODU) FROM TBLGIRCIK G WHERE G.ISYERI = E.ISYERI AND G.SICILNO = "
            u"E.SICILNO AND "
            "G.CIKISTAR = E.CIKISTARIHI) AYRILIS_KODU, P.SSKBELGE ONCEKI_BELGE FROM (%1) E LEFT JOIN TBLSICILAY P ON "
            "P.ISYERI = E.ISYERI AND P.SICILNO = E.SICILNO AND P.YIL = %2 AND P.AY = %3 AND P.AYICI = 0 "
            "WHERE E.YIL = %4 AND E.AY = %5",
            Raw(selection.cardsSql), before.year, before.month, now.year, now.month);
    const UnchangedPayroll unchanged;
    std::optional<MonthResults> results;
    std::vector<zelSrvEmpOutRec> exits;
    ForEachCard(selection, Direction::Out, select, [&](const TDataSet& row, EmploymentRecord record) {
        const EmployeeMonth month = record.workplace->month.Employee(Text(row, u"SICILNO"));
        const InCompany inCompany(month.company);
        // Comparing pointers is enough to notice a new company, as its records share one
        // workplace. This must happen before push_back, which moves the record away and makes it
        // the last exit.
        if (exits.empty() || exits.back().workplace != record.workplace) results.emplace(record.workplace->month);
        const QString kind = Text(row, u"SSKBELGE");
        const EmployeeMonth previous = month.Shifted(-1);
        const std::optional<PremiumMonth> card = ReadClosedPremiumMonth(previous);
        exits.push_back({std::move(record), Text(row, u"AYRILIS_KODU"),
                         ToExitPeriod(card, Text(row, u"ONCEKI_BELGE"), separatesBonus),
                         ToExitPeriod(CalculatePremiumMonth(*results, month.employee, WageRule::OfService),
                                      kind.isEmpty() ? u"0"_s : kind, separatesBonus)});
        // Marks zero earnings that only mean "unknown", so that CheckEmploymentExit reports them.
        exits.back().previous.lacksLedgerCard = !card && WorksIn(previous);
    });
    return exits;
}
