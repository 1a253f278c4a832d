/*
 * Brings persons from the plants' database into the cards and month rows of the current company.
 * ImportPlant checks the rights, selects the persons and hands each to one Importer, which inserts
 * a missing card or, on request, updates an existing one, and then removes the months after an
 * exit. The Importer's queries are shared state: ReadCard and ReadMonth fill them, and the later
 * steps rely on the rows read last, so the order of the calls matters.
 */
#include "module/termination/plant_import.h"

#include <map>

#include "framework/data/sql.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/secrets.h"
#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employee_locks.h"
#include "module/common/minimum_wage_exemption.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/stored_severance_days.h"
#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/period/period_rights.h"

namespace {

const QString ImportedWageCode = u"PERSONEL"_s;

// The plant's code: "001" for the first company of the setting, "002" for the second, empty for all others.
QString PlantOfCompany() {
    // The order in the setting decides: with "5,7", company 5 is plant 001 and company 7 is plant
    // 002. A third entry, or a company that is not listed (place -1), gives an empty text, which
    // callers take as "no plant".
    const qsizetype place = MirvalenText("FARKTRANSFERSIRKETLERI").split(u',').indexOf(CurrentCompany());
    return place == 0 ? u"001"_s : place == 1 ? u"002"_s : QString();
}

// Reads from the customer's database on the session's own server. It logs in as the session does, unless the
// installation has another login for that database.
void ReadFromPlants(TXQuery& query, const QString& select) {
    const TBasisClass& session = Session();
    const QString user = InstallationSetting(u"FabrikaVeriTabaniKullanicisi");
    // User and password come from the same source: if the installation names no user, both are the
    // session's, and a password set without a user is ignored.
    const QString password =
        user.isEmpty() ? session.DB_PassWord() : UnscrambleText(InstallationSetting(u"FabrikaVeriTabaniSifresi"));
    HideInTraces(password);
    // The login must be switched before the select runs, or the query would look for the plant
    // tables in the payroll database.
    query.SwitchMultiLogin(session.ZelvarPrg(), session.DataBaseType(),
                           InstallationSetting(u"FabrikaVeriTabaniAdi", u"dorvenhr"_s),
                           user.isEmpty() ? session.DB_UserName() : user, password);
    query.RecSQL(select);
}

QString WageKindOf(const TDataSet& person) {
    // The letters overlap but differ in meaning: S in the source becomes A here, while S here
    // comes from H. Copying the letter unchanged would store the wrong kind. Any other letter
    // gives an empty kind, and the person is still imported.
    const QString type = Text(person, u"SalType").trimmed();
    return type == u"H" ? u"S"_s : type == u"S" ? u"A"_s : QString();
}

QString MaritalStatus(const QString& description) {
    // Looks for letters inside the description, with regard to case: "BEKAR" contains BE and gives
    // B. The first match wins, and an empty or unknown description gives an empty status.
    if (description.contains(u"EV")) return u"E"_s;
    if (description.contains(u"BE")) return u"B"_s;
    return description.contains(u"BO") ? u"D"_s : QString();
}

using Columns = std::map<QString, SqlValue>;

class Importer {
public:
    // Loads once what all persons share. Codes and their types are trimmed here because
    // Description trims what it looks up; otherwise padded codes would not match. Without the
    // month's wage code the constructor raises a warning, so no person is touched.
    explicit Importer(BatchRun& run) : run_(run) {
        TXQuery codes(nullptr);
        ReadFromPlants(codes, u"SELECT code, codetype, HungarianDesc FROM codetable"_s);
        for (const TXQuery& code : Rows(codes))
            descriptions_[{Text(code, u"code").trimmed(), Text(code, u"codetype").trimmed()}] =
                Text(code, u"HungarianDesc");
        if (!Hesap.RecSQL(Sql(u"SELECT * FROM HESAP WHERE %1 AND HESAPKODU=%2", month_.Condition(), ImportedWageCode)))
            RaiseWarning(
                u"Kimse aktarılmadı: %1 hesap kodu bu ay tanımlı değil. Önce 21 numaralı programda tanımlayınız."_s.arg(
                    ImportedWageCode));
    }

    void Import(const TDataSet& person, bool updatesExisting) {
        const EmployeeMonth month = month_.Employee(Text(person, u"pno").trimmed());
        if (Text(person, u"SalType").trimmed().isEmpty()) return run_.Note(month.employee + u" SALTYPE YOK."_s);
        run_.Show(Text(person, u"Fname") + u' ' + Text(person, u"Lname"));
        // Besides answering whether a card exists, ReadCard loads it into Sicil, which
        // UpdateImportedEmployee compares with the person's data.
        if (!ReadCard(month))
            InsertImportedEmployee(person, month);
        else if (updatesExisting && !IsLeftOutAsLocked(run_, month.company, month.employee))
            UpdateImportedEmployee(person, month);
        else
            return;
        DropMonthsAfterExit(person, month);
    }

private:
    bool ReadCard(const EmployeeMonth& month) {
        return Sicil.RecSQL(Sql(u"SELECT * FROM SICIL WHERE %1", month.ConditionOfEmployee()));
    }
    bool ReadMonth(const EmployeeMonth& month) {
        return SicilAy.RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()));
    }

    QString Description(const TDataSet& person, QStringView code, QStringView type) const {
        // A code is unique only together with its type, so both form the key. An unknown pair
        // gives an empty text and does not stop the import.
        const auto found = descriptions_.find({Text(person, code).trimmed(), Text(person, type).trimmed()});
        return found == descriptions_.end() ? QString() : found->second;
    }

    Columns CardColumnsOf(const TDataSet& person) const {
        const auto of = [&](QStringView column) { return Text(person, column); };
        Columns card = {
            {u"ADI"_s, of(u"Fname")},
            {u"SOYADI"_s, of(u"Lname")},
            {u"CINSIYET"_s, of(u"sex") == u"F" ? 'K' : 'E'},
            {u"DOG_YERI"_s, of(u"birthplace")},
            {u"BABAADI"_s, of(u"fathersname")},
            {u"ADRES"_s, QString(of(u"AddressCity") + of(u"AddressZip") + of(u"AddressStreet") + of(u"AddressNo"))},
            {u"TEL"_s, of(u"phone")},
            {u"MEDENIHAL"_s, MaritalStatus(Description(person, u"FStatus", u"FStatType"))},
            {u"UYRUGU"_s, Description(person, u"Nationality", u"Nationtype")},
            {u"TAHSILI"_s, of(u"Education")},
            {u"SSK_NO"_s, of(u"ssk")},
            {u"SSK_DURUM"_s, of(u"SSKType")},
            {u"KOD3"_s, of(u"DeptType")},
            {u"KOD4"_s, of(u"TeamType")},
            {u"KOD5"_s, of(u"SalLevel")},
            {u"SICUCRET_NEVI"_s, WageKindOf(person)},
            {u"GOREV_KODU"_s, of(u"Position")},
            {u"TAS_HESNO"_s, of(u"SavingFund")},
            {u"KANGRUBU"_s, of(u"BloodType")},
        };
        // Only dates that are set enter the map. An update thus keeps the card's date where the
        // source has none, whereas an empty text from the source does replace the card's text.
        for (const auto& [column, source] : {std::pair{u"DOG_TARIH"_s, u"birthdate"_s},
                                             {u"GIRISTAR"_s, u"StartDate"_s},
                                             {u"BUNYE_GIRTAR"_s, u"HireDate"_s},
                                             {u"CIKISTAR"_s, u"LeftDate"_s}})
            if (const TDateTime date = person.FieldByName(source)->AsDateTime(); date > 0)
                card.emplace(column, SqlDate(date));
        return card;
    }

    // These values fill the bank account until a clerk enters the real one, which they never replace.
    static Columns PlaceholderAccount() {
        return {{u"BANKA_1"_s, u"1"}, {u"SUBE_1"_s, u"TEB"}, {u"HESAP_1"_s, u"ACCOUNT"}};
    }

    void InsertImportedEmployee(const TDataSet& person, const EmployeeMonth& month) {
        Columns card = CardColumnsOf(person);
        // merge adds only columns that the map does not have yet, so it never overwrites a value
        // taken from the person.
        card.merge(PlaceholderAccount());
        card.merge(Columns{{u"ISYERI"_s, month.company},
                           {u"SICILNO"_s, month.employee},
                           {u"ILKISYERI"_s, month.company},
                           {u"ILKSICILNO"_s, month.employee}});
        // CardColumnsOf has already entered this column, though empty, so merge or emplace would
        // leave it empty; insert_or_assign replaces it.
        if (Text(person, u"SSKType").trimmed().isEmpty()) card.insert_or_assign(u"SSK_DURUM"_s, 'N');
        QStringList columns, values;
        // One loop fills both lists, so each value stands at the place of its column. Raw inserts
        // them as they are, which is why the values must already be SQL text.
        for (const auto& [column, value] : card) {
            columns.append(column);
            values.append(value.Text());
        }
        ExecuteSql(Sql(u"INSERT INTO SICIL (%1) VALUES (%2)", Raw(columns.join(u',')), Raw(values.join(u','))));
        ExecuteSql(
            Sql(u"INSERT INTO SICILAY (ISYERI,SICILNO,YIL,AY,AYICI,HESAPKODU,UCRETI,UCRET_NEVI) VALUES "
                "(%1,%2,%3,%4,0,%5,%6,%7)",
                month.company, month.employee, month.year, month.month, ImportedWageCode, Amount(person, u"Salary"),
                WageKindOf(person)));
        ExemptMinimumWage(month, month.Condition());
        // Reads both rows only now that they are stored: Sicil was read before the card existed,
        // and CreateDayEarningLines works from these queries.
        ReadCard(month);
        ReadMonth(month);
        CreateDayEarningLines(Sicil, SicilAy, Hesap, parameters_.xqPerGenel(), false);
    }

    void UpdateImportedEmployee(const TDataSet& person, const EmployeeMonth& month) {
        Columns card = CardColumnsOf(person);
        // The placeholder goes in only if the card has neither an account nor an IBAN; one of them
        // is enough to keep the bank columns out of the update.
        if (Text(Sicil, u"HESAP_1").trimmed().isEmpty() && Text(Sicil, u"IBAN_1").trimmed().isEmpty())
            card.merge(PlaceholderAccount());
        // Sicil still holds the card as it was before the update. A later start date than the
        // card's means a new employment, for which the stored days no longer hold; an equal or
        // earlier date keeps them.
        if (person.FieldByName(u"StartDate")->AsDateTime() > Sicil.FieldByName(u"GIRISTAR")->AsDateTime())
            ForgetStoredSeveranceDays(month);
        QStringList assignments;
        for (const auto& [column, value] : card) assignments.append(column + u'=' + value.Text());
        ExecuteSql(Sql(u"UPDATE SICIL SET %1 WHERE %2", Raw(assignments.join(u',')), month.ConditionOfEmployee()));

        // Must be created before the wage is changed and asked to update the lines afterwards, so
        // that it stands on both sides of the change.
        ChangedMonth changed(month, parameters_);
        ExecuteSql(Sql(u"UPDATE SICILAY SET UCRETI=%1 WHERE %2", Amount(person, u"Salary"), month.Condition()));
        changed.UpdateLines();
    }

    // Comes last in Import because InsertImportedEmployee has just made a row for the current
    // month, even for a person who left earlier. In March 2024 (2024*12+3=24291), an exit on 28
    // February deletes the rows from 24291 on and keeps February's; an exit on 1 March or later
    // deletes nothing.
    static void DropMonthsAfterExit(const TDataSet& person, const EmployeeMonth& month) {
        const TDateTime left = person.FieldByName(u"LeftDate")->AsDateTime();
        if (!IsDateSet(left) || left >= month.FirstDay()) return;
        for (const QString& table : {u"PUANTAJ"_s, u"SICILAY"_s})
            ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2 AND YIL*12+AY>=%3", Raw(table), month.ConditionOfEmployee(),
                           month.Number()));
    }

    BatchRun& run_;
    // Must stay declared before parameters_, which is built from it: members are initialized in
    // the order of their declaration.
    const CompanyMonth month_ = CompanyMonth::Current();
    const TBordroGlobalQueries parameters_{month_};
    std::map<std::pair<QString, QString>, QString> descriptions_;  // by code and its type
    TXQuery Sicil{nullptr}, SicilAy{nullptr}, Hesap{nullptr};
};

}  // namespace

QStringList PlantPersonNumbers() {
    if (PlantOfCompany().isEmpty()) return {};
    TXQuery persons(nullptr);
    ReadFromPlants(persons, Sql(u"SELECT pno FROM person WHERE Plant=%1 ORDER BY pno", PlantOfCompany()));
    QStringList numbers;
    for (const TXQuery& person : Rows(persons)) numbers.append(Text(person, u"pno"));
    return numbers;
}

void ImportPlant(BatchRun& run, const PlantImport& import) {
    if (PlantOfCompany().isEmpty()) return;
    // Both rights are demanded before anything is read, even if existing cards are not to be
    // updated.
    for (const ChangeKind right : {ChangeKind::Insert, ChangeKind::Change}) DemandRight(right, CompanyMonth::Current());
    QString select = Sql(u"SELECT * FROM person WHERE Plant=%1", PlantOfCompany());
    // Both limits are inclusive, so the same number in both imports a single person.
    if (!import.first.isEmpty()) select += Sql(u" AND pno>=%1", import.first);
    if (!import.last.isEmpty()) select += Sql(u" AND pno<=%1", import.last);
    TXQuery persons(nullptr);
    ReadFromPlants(persons, select);
    Importer importer(run);
    run.Together([&] {
        for (const TXQuery& person : Rows(persons)) try {
                importer.Import(person, import.updatesExisting);
            } catch (Exception& error) {
                // Names the person in the message. The error is caught by reference and thrown on,
                // so the caller gets the changed message, and the loop ends at the first failure.
                error.SetMessage(u"Personel: %1\r\n%2"_s.arg(Text(person, u"pno"), error.Message()));
                throw;
            }
    });
}
