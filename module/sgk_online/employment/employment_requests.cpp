/*
 * Checks entry and exit records and converts them into the parameters of SGK's service. The checks
 * collect the texts of all errors instead of stopping at the first, and an empty list means that
 * none was found. The conversions don't check the person's data again, so a record should pass its
 * check first. Both conversions also need the workplace's credentials, which the checks don't look
 * at. Two more functions convert dates to and from the service's text format.
 */
#include "module/sgk_online/employment/employment_requests.h"

#include <QDate>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_text.h"

namespace {

// Collects the errors found in a record. If() adds an error by the number of its text.
class Findings {
public:
    // The condition is evaluated before the call, so it must also be valid for a record that has
    // failed an earlier check. The text is looked up only when it is needed.
    void If(bool isWrong, int text) {
        if (isWrong) Texts.append(PayrollText(text));
    }
    QStringList Texts;
};

// The length is 23 characters plus three for the subcontractor. A blank inside comes from a part
// that was too short and had to be filled up.
bool IsWorkplaceNumber(const QString& number) { return number.size() == 26 && !number.contains(u' '); }

void CheckPerson(Findings& findings, const EmploymentRecord& record) {
    constexpr int longestName = 18;
    const QString& identity = record.tcKimlikNo;
    // An empty identity number passes this test, so it is reported as empty and as having the
    // wrong length, but not as containing other characters. Only the digits 0 to 9 count, not
    // those of other scripts.
    const bool hasOnlyDigits = std::ranges::all_of(identity, [](QChar c) { return c >= u'0' && c <= u'9'; });
    findings.If(record.workplace->fSecurNr.isEmpty(), 14526);
    // An empty workplace number fails this test too and so yields both texts.
    findings.If(!IsWorkplaceNumber(record.workplace->fSecurNr), 14527);
    findings.If(identity.isEmpty(), 14528);
    findings.If(identity.size() != 11, 14529);
    if (!hasOnlyDigits) findings.Texts.append(u"TC kimlik no yalnız rakamlardan oluşmalı"_s);
    findings.If(record.adi.isEmpty(), 14530);
    findings.If(record.adi.size() > longestName, 14531);
    findings.If(record.soyadi.isEmpty(), 14532);
    findings.If(record.soyadi.size() > longestName, 14533);
}

void CheckWork(Findings& findings, const QString& occupation, const NotifyingWorkplace& workplace) {
    // Text that isn't a number becomes 0 and fails the range test below.
    const int lineOfBusiness = workplace.csgbCode.toInt();
    findings.If(occupation.isEmpty(), 14536);
    // Entries may have seven or eight characters. Exits arrive already cut to seven by
    // OccupationOf.
    findings.If(occupation.size() != 7 && occupation.size() != 8, 14537);
    findings.If(lineOfBusiness < 1 || lineOfBusiness > 28, 14538);
}

bool IsKnownDocumentKind(int kind) {
    // Both ends of a range belong to it, and {39, 39} stands for a single kind. Kind 3 lies
    // between the first two ranges and is unknown, and so is 0.
    constexpr std::pair<int, int> kinds[] = {{1, 2},   {4, 7},   {12, 14}, {19, 25}, {28, 37},
                                             {39, 39}, {41, 44}, {48, 51}, {90, 92}};
    return std::ranges::any_of(kinds, [=](const auto& range) { return kind >= range.first && kind <= range.second; });
}

bool HasWrongMissingDayReason(const sgkDonem& period) {
    // Days and reason must come together: 3 days with reason 0 are wrong, and so are 0 days with
    // reason 5. Neither days nor reason is correct.
    return period.eksikgunsayisi > 0 ? period.eksikgunnedeni < 1 || period.eksikgunnedeni > 29
                                     : period.eksikgunnedeni > 0;
}

bool IsExitReason(const QString& code) {
    // The code must have a name in CIKNEDEN; a missing row and an empty name both count as
    // unknown. An empty code is rejected without a query.
    return !code.isEmpty() &&
           !ReadText(Sql(u"SELECT GRUP_ISIM FROM CIKNEDEN WHERE GRUP_KOD = %1", code)).value_or(QString()).isEmpty();
}

QString OccupationOf(const zelSrvEmpOutRec& exit) { return exit.meslekKodu.left(7); }

// For a month in which the employee wasn't on the payroll, SGK gets 0 as the document kind: toInt() turns the empty
// text into 0.
sgkDonem ToRequestPeriod(const ExitPeriod& period) {
    return {period.documentKind.toInt(), period.wage, period.bonus, int(period.missingDays),
            period.missingReason.toInt()};
}

kullaniciBilgileri UserOf(const NotifyingWorkplace& workplace) {
    // value() throws if the workplace has no credentials, so the caller must make sure of them
    // before it builds a request.
    const PortalCredentials& login = workplace.credentials.value();
    return {login.userName, login.workplaceCode, login.systemPassword, login.workplacePassword, workplace.fSecurNr};
}

}  // namespace

QStringList CheckEmploymentEntry(const zelSrvEmpInRec& entry) {
    Findings findings;
    CheckPerson(findings, entry);
    findings.If(!IsDateSet(entry.date), 14546);
    CheckWork(findings, entry.meslekKodu, *entry.workplace);
    findings.If(entry.esHukumlu != u"E" && entry.esHukumlu != u"H", 14539);
    // The days matter only for part-time work; 1 to 29 are accepted, so a part-time entry with 0
    // days is reported.
    findings.If(entry.isPartTime && (entry.az30Gun < 1 || entry.az30Gun > 29), 14543);
    // No transfer is fine. A transfer whose other workplace has no number holds an empty text and
    // is reported.
    findings.If(entry.transferWorkplaceNumber && !IsWorkplaceNumber(*entry.transferWorkplaceNumber), 14545);
    return findings.Texts;
}

QStringList CheckEmploymentExit(const zelSrvEmpOutRec& exit) {
    // The checks use the converted periods, so they judge the same whole numbers that ExitRequest
    // sends.
    const sgkDonem current = ToRequestPeriod(exit.current), previous = ToRequestPeriod(exit.previous);
    Findings findings;
    CheckPerson(findings, exit);
    findings.If(!IsDateSet(exit.date), 14570);
    findings.If(!IsExitReason(exit.ayrilisNeden), 14580);
    CheckWork(findings, OccupationOf(exit), *exit.workplace);
    findings.If(!IsKnownDocumentKind(current.belgeturu), 14572);
    findings.If(current.hakedilenucret < 0, 14574);
    findings.If(current.primikramiye < 0, 14576);
    findings.If(HasWrongMissingDayReason(current), 14578);
    // Kind 0 is accepted here because the employee may not have been on the payroll in the month
    // before. The current period has no such exception: the "0" that ReadExits sets for a missing
    // kind is reported above.
    findings.If(previous.belgeturu > 0 && !IsKnownDocumentKind(previous.belgeturu), 14573);
    if (exit.previous.lacksLedgerCard)
        findings.Texts.append(u"Önceki ayın kartoteksi yok; 25 numaralı programda giriniz"_s);
    findings.If(previous.hakedilenucret < 0, 14575);
    findings.If(previous.primikramiye < 0, 14577);
    findings.If(HasWrongMissingDayReason(previous), 14579);
    findings.If(exit.transferWorkplaceNumber && !IsWorkplaceNumber(*exit.transferWorkplaceNumber), 14571);
    return findings.Texts;
}

sgk4AIseGirisParametre EntryRequest(const zelSrvEmpInRec& entry) {
    // toLongLong() gives 0 for text that isn't a number, which CheckPerson would have reported.
    const sigortaliIseGiris person{.tckimlikNo = entry.tcKimlikNo.toLongLong(),
                                   .ad = entry.adi,
                                   .soyad = entry.soyadi,
                                   .giristarihi = FormatSgkDate(entry.date),
                                   .sigortaliTuru = entry.sigTur,
                                   .gorevkodu = WorkerDutyCode.toString(),
                                   .meslekkodu = entry.meslekKodu,
                                   .csgbiskolu = entry.workplace->csgbCode,
                                   .eskihukumlu = entry.esHukumlu,
                                   .ozurlu = YesOrNoLetter(entry.isDisabled),
                                   .ogrenimkodu = QString::number(entry.ogrKodu),
                                   .kismiSureliCalisiyormu = YesOrNoLetter(entry.isPartTime),
                                   .kismiSureliCalismaGunSayisi = entry.az30Gun};
    // The letter and the optional number come from the same field, so "E" always goes with a
    // number and "H" with none.
    return {UserOf(*entry.workplace),
            {person},
            YesOrNoLetter(entry.transferWorkplaceNumber.has_value()),
            entry.transferWorkplaceNumber};
}

sgk4AIstenCikisParametre ExitRequest(const zelSrvEmpOutRec& exit) {
    const sgkDonem previous = ToRequestPeriod(exit.previous);
    // A previous period without kind, wage and bonus is sent as a default one; missing days alone
    // don't count.
    const bool hasPrevious = previous.belgeturu > 0 || previous.hakedilenucret > 0 || previous.primikramiye > 0;
    const sigortaliIstenCikis person{.tckimlikNo = exit.tcKimlikNo.toLongLong(),
                                     .ad = exit.adi,
                                     .soyad = exit.soyadi,
                                     .istenCikisTarihi = FormatSgkDate(exit.date),
                                     .istenCikisNedeni = exit.ayrilisNeden,
                                     .meslekkodu = OccupationOf(exit),
                                     .csgbiskolu = exit.workplace->csgbCode,
                                     .bulundugumuzDonem = ToRequestPeriod(exit.current),
                                     .oncekiDonem = hasPrevious ? previous : sgkDonem()};
    return {UserOf(*exit.workplace), {person}, exit.transferWorkplaceNumber};
}

QString FormatSgkDate(TDateTime date) {
    const auto [year, month, day] = DecodeDate(date);
    // Day and month get two digits: 5 March 2024 becomes "05.03.2024".
    return QString::asprintf("%02d.%02d.%d", day, month, year);
}

TDateTime ParseSgkDate(const QString& text) {
    // The pattern takes days and months with or without a leading zero, so "5.3.2024" and
    // "05.03.2024" give the same date. Anything unreadable gives 0, the value that a record's date
    // has before it is set.
    const QDate date = QDate::fromString(text.trimmed(), u"d.M.yyyy");
    return date.isValid() ? EncodeDate(date.year(), date.month(), date.day()) : 0;
}
