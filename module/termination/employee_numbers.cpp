#include "module/termination/employee_numbers.h"

#include "framework/data/record_locks.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/visuals/zelvar_tag.h"
#include "module/common/batch_run.h"
#include "module/common/employee_locks.h"
#include "module/common/employments.h"
#include "module/common/former_numbers.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/days/leave_days.h"
#include "module/period/copied_rows.h"

namespace {

// A server's foreign keys refer to these tables, so their rows are copied first and the old ones deleted last.
const QStringList ParentTables = {u"TBLSICIL"_s, u"TBLSICILAY"_s, u"TBLBANKA"_s};
// If the new number has rows here, they were created with its card or left by a deleted one, so they are deleted.
const QStringList ReplacedTables = {u"TBLKIDEM"_s, u"TBLKIDEMPUA"_s, u"KIDEMPUATMP"_s};
const QStringList ChildTables =
    ReplacedTables +
    u"TBLSICILEK ES_COCUK TBLKARTX TBLMUHDETAY TBLNEMA TBLSABITKYK TBLBEMKATILIM TBLBANKABCK TBLPUAN TBLPUANTAJ "
    "TBLFPUAN TBLFPUANTAJ TBLK5510M80SARKAN TBLFK5510M80SARKAN TBLHARCTRA TBLGUNDEVAM TBLPERSDET1SICIL TBLGIRCIK "
    "TBLBORCTAKIP TBLBORCTAKIPPH TBLSICILGECMIS AVANSPUAN AVANSPUANTAJ TBLISEGIRISLOG TBLISTENCIKISLOG TBLMUHTASAR "
    "TBLMUHTASARARGEGVSTOPAJ KYKM_ANALIZ FKYKM_ANALIZ KUMULE_KYKM_ANALIZ TKYKM_ANALIZ TBLMUHAGEC"_s.split(u' ');
// These tables store the number under which an employee began, whatever company he works in now.
const QStringList TablesWithFirstNumber = u"TBLSICILAY TBLPUANTAJ TBLFPUANTAJ TBLSICILGECMIS TBLSICIL"_s.split(u' ');

constexpr int CardProgram = 22, CardDocumentKind = 3;

struct Renumbering {
    const QString company, from, to;
    const BatchRun::Progress show;

    Raw Of(const QString& number) const { return {Sql(u"ISYERI=%1 AND SICILNO=%2", company, number)}; }

    void Execute(const QString& table, const QString& statement) const {
        if (show) show(u"ÇALIŞIYOR !... %1 UPDATE ..."_s.arg(table));
        try {
            ExecuteSql(statement);
        } catch (Exception& error) {
            error.SetMessage(table + u" UPDATE ...\r\n"_s + error.Message());
            throw;
        }
    }
    void RenumberTable(const QString& table) const {
        Execute(table, Sql(u"UPDATE %1 SET SICILNO=%2 WHERE %3", Raw(table), to, Of(from)));
    }
    void Delete(const QString& table, const QString& number) const {
        Execute(table, Sql(u"DELETE FROM %1 WHERE %2", Raw(table), Of(number)));
    }

    void Run() const {
        if (HasRow(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE %1", Of(to))))
            RaiseWarning(u"%1 sicil numarası başka bir personelin. Başka bir numara seçiniz."_s.arg(to));
        DemandUnlockedCard(company, from);
        RefuseNumberOfDeletedCard();
        for (const QString& table : ParentTables) Execute(table, CopyRowsSql(table, Of(from), {{u"SICILNO"_s, to}}));
        for (const QString& table : ReplacedTables) Delete(table, to);
        for (const QString& table : ChildTables) RenumberTable(table);
        // Where the human-resources module keeps the leave, our table may still have older leave, which would be
        // deleted with the old card.
        if (!IsHRLeaveModuleOn())
            RenumberTable(u"SICIZIN"_s);
        else if (!IsTblSicizinMissing())
            RenumberTable(u"TBLSICIZIN"_s);
        RenumberOtherKeys();
        for (auto table = ParentTables.rbegin(); table != ParentTables.rend(); ++table) Delete(*table, from);
        RenumberServiceHistory();
    }

    // Payments and history stay when a card is deleted. An employee who gets its number must not inherit them.
    void RefuseNumberOfDeletedCard() const {
        const bool hasTraces = std::ranges::any_of(ParentTables + ChildTables, [this](const QString& table) {
            return !ReplacedTables.contains(table) &&
                   HasRow(Sql(u"SELECT SICILNO FROM %1 WHERE %2", Raw(table), Of(to)));
        });
        const CompanyMonth here{{}, company};
        if (hasTraces || IsInHistoryOfAnother(here.Employee(to), here.Employee(from)))
            RaiseWarning(
                u"%1 numarasında, kartı silinmiş bir personelin kayıtları duruyor. Başka bir numara "
                "seçiniz."_s.arg(to));
    }

    // Otherwise the employee's earlier service would be lost, or count for whoever gets the old number next.
    void RenumberServiceHistory() const {
        const Raw firstNumberCondition(Sql(u"ILKISYERI=%1 AND ILKSICILNO=%2", company, from));
        QStringList cards = {Of(to).text};
        for (const TXQuery& card : Rows(Sql(u"SELECT ISYERI, SICILNO FROM TBLSICIL WHERE %1", firstNumberCondition))) {
            DemandUnlockedCard(Text(card, u"ISYERI"), Text(card, u"SICILNO"));
            cards.append(Sql(u"ISYERI=%1 AND SICILNO=%2", Text(card, u"ISYERI"), Text(card, u"SICILNO")));
        }
        cards.removeDuplicates();
        for (const QString& card : cards)
            for (const QString& table : TablesWithFirstNumber)
                Execute(table, Sql(u"UPDATE %1 SET ILKSICILNO=%2 WHERE %3 AND %4", Raw(table), to, Raw(card),
                                   firstNumberCondition));
        ExecuteSql(Sql(u"UPDATE TBLGIRCIK SET ILKSICILNO=%1 WHERE %2", to, firstNumberCondition));
        ExecuteSql(
            Sql(u"UPDATE TBLGIRCIK SET ESKI_SICILNO=%1 WHERE ESKI_ISYERI=%2 AND ESKI_SICILNO=%3", to, company, from));
    }

    // Documents, the card's lock and tags, and the human-resources module store the employee's number in keys of their
    // own.
    void RenumberOtherKeys() const {
        const auto document = [this](const QString& number) { return QString(company + u'_' + number); };
        Execute(u"EVRAK"_s, Sql(u"UPDATE EVRAK SET KOD=%1 WHERE TABLOTIPI=%2 AND KOD=%3", document(to),
                                CardDocumentKind, document(from)));
        if (FindLockMapping(PayrollModule, CardProgram))
            ExecuteSql(Sql(u"UPDATE TBLLOCKEDDATAMAS SET KEYDATA=%1 WHERE MODUL_NO=%2 AND PROGRAM_NO=%3 AND KEYDATA=%4",
                           JoinLinkData({company, to}), PayrollModule, CardProgram, JoinLinkData({company, from})));
        RenumberTags();
        if (const int person = int(ReadNumber(Sql(u"SELECT HRINTCODE FROM TBLSICIL WHERE %1", Of(to)))); person > 0)
            ExecuteSql(Sql(u"UPDATE TPERSONEL SET EXTCODE=%1 WHERE INTCODE=%2 AND EXTCODE=%3", to, person, from));
    }

    // A deleted card may have left tags under the new number. They aren't this employee's, so they are deleted.
    void RenumberTags() const {
        TZelvarTagDetailItem before, after;
        before.PrepareData({company, from}, {});
        after.PrepareData({company, to}, {});
        const auto tagged = [](const TZelvarTagDetailItem& card) {
            return Raw(Sql(u"MODULID=%1 AND PROGRAMID=%2 AND TAGTYPE='D' AND TAGGEDDATA=%3", PayrollModule, CardProgram,
                           card.TaggedData));
        };
        ExecuteSql(Sql(u"DELETE FROM TBLHASHTAGTRA WHERE %1", tagged(after)));
        ExecuteSql(Sql(u"UPDATE TBLHASHTAGTRA SET TAGGEDDATA=%1, PARAMVALUE=%2 WHERE %3", after.TaggedData,
                       after.ParamVal, tagged(before)));
    }
};

}  // namespace

void RenumberEmployee(BatchRun& run, const QString& oldNumber, const QString& newNumber) {
    run.Together([&] {
        Renumbering{CurrentCompany(), oldNumber, newNumber, [&](const QString& step) { run.Show(step); }}.Run();
    });
}

// Shortens the shortest numbers first, since a longer one may need a number that is still in use.
void ShortenNumbers(BatchRun& run, TDateTime day) {
    run.Together([&] {
        QStringList numbers;
        for (const TXQuery& card : Rows(
                 Sql(u"SELECT SICILNO FROM SICIL WHERE ISYERI=%1 AND %2", CurrentCompany(), HasNotLeftBefore(day + 1))))
            numbers.append(Text(card, u"SICILNO"));
        std::ranges::stable_sort(numbers, {}, &QString::size);
        for (const QString& number : numbers) {
            if (number.size() < 2) continue;
            run.Show(u"SİCİL ÇALIŞIYOR "_s + number);
            try {
                Renumbering{CurrentCompany(), number, QString(number).remove(1, 1), {}}.Run();
            } catch (Exception& error) {
                error.SetMessage(u"Personel: %1\r\n%2"_s.arg(number, error.Message()));
                throw;
            }
        }
    });
}
