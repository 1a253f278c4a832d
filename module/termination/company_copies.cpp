/*
 * Copies wage codes, single items of them and parameter sets from the current company to others.
 * Each public function turns its request into a function for one target company, which
 * ForEachTarget runs after the rights have been checked. A copied wage code also changes the
 * payroll lines of the employees who have it: lines are added, their values converted, amounts
 * calculated again, scripts run and net amounts settled. What must survive is read before the
 * first change, because the later steps overwrite the rules and amounts from which it follows.
 * Companies that can't take a copy are skipped with a note.
 */
#include "module/termination/company_copies.h"

#include <ranges>

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/days/line_days.h"
#include "module/engine/incentives/treasury_points.h"
#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/period/copied_rows.h"
#include "module/period/period_rights.h"
#include "module/wagecodes/script_manager.h"
#include "module/wagecodes/wage_codes.h"

namespace {

const QString CopyStartedText = u"Kopyalama işlemi başladı..."_s;

// OverwriteRows leaves these columns alone, so that an overwritten row keeps its own identity.
const QStringList WageCodeKeyColumns = {u"ISYERI"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s, u"HESAPKODU"_s};
const QStringList ItemKeyColumns = WageCodeKeyColumns + QStringList{u"TIP"_s, u"SIRA_NO"_s};

// Copies the source row into the target rows, except for `keptColumns`. Conditions may call the source row A.
void OverwriteRows(const QString& table, const QString& targetCondition, const QString& sourceCondition,
                   const QStringList& keptColumns) {
    // The condition is never true: the query fetches no rows, but still tells the names of the
    // columns.
    TXQuery empty(nullptr);
    empty.RecSQL(Sql(u"SELECT * FROM %1 WHERE 1=2", Raw(table)));
    // Each column gets its own subquery, as in X=(SELECT A.X FROM T A WHERE ...). The source
    // condition must match exactly one row for each target row. With none the columns would become
    // NULL, and with several the statement would fail.
    QStringList assignments;
    for (const TField* field : empty.Fields())
        if (!keptColumns.contains(field->FieldName, Qt::CaseInsensitive))
            assignments.append(
                Sql(u"%1=(SELECT A.%1 FROM %2 A WHERE %3)", Raw(field->FieldName), Raw(table), Raw(sourceCondition)));
    ExecuteSql(Sql(u"UPDATE %1 SET %2 WHERE %3", Raw(table), Raw(assignments.join(u',')), Raw(targetCondition)));
}

// A wage code in a company's month, with the payroll lines of the employees who have it.
struct Code {
    CompanyMonth month;
    QString name;

    // With a table's alias the columns are qualified by it, which is needed where several tables
    // with the same key columns are joined.
    QString Condition(QStringView table = {}) const {
        return Sql(u"%1 AND %2HESAPKODU=%3", month.Condition(table),
                   Raw(table.isEmpty() ? QString() : table.toString() + u'.'), name);
    }
    // The values that replace the source's own in copied rows. They make the copies belong to this
    // company, month and wage code.
    OtherValues Key() const {
        return {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}, {u"AY"_s, month.month}, {u"HESAPKODU"_s, name}};
    }
    // Names are compared as the database does it. A plain comparison could take one wage code for
    // two.
    bool operator==(const Code& other) const { return month == other.month && CompareTextForDb(name, other.name) == 0; }

    // Payroll lines don't name their wage code. It is found through the employee's record of the
    // same month.
    QString LinesCondition() const {
        return Sql(u"%1 AND SICILNO IN (SELECT M.SICILNO FROM SICILAY M WHERE %2)", month.Condition(),
                   Raw(Condition(u"M")));
    }
    // Selects this wage code's item with the same kind and number as the row of `table` in the outer statement.
    QString ItemOfRowSql(const QString& table) const {
        // Callers put this into EXISTS and may append further conditions on D, so the text must
        // end within its WHERE clause.
        return Sql(u"SELECT D.TIP FROM HESAPDET D WHERE %1 AND D.TIP=%2.TIP AND D.SIRA_NO=%2.SIRA_NO",
                   Raw(Condition(u"D")), Raw(table));
    }

    // Pairs each employee who has the wage code with each chosen item and skips the pairs that
    // already have a line. Running it again therefore adds nothing. New lines start with zeros and
    // get their amounts from CalculateAmounts.
    void AddMissingLines(const QString& itemCondition) const {
        ExecuteSql(
            Sql(u"INSERT INTO PUANTAJ (ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO,DEGER,TUTAR,NETI) SELECT M.ISYERI,"
                "M.SICILNO,M.YIL,M.AY,M.AYICI,D.TIP,D.SIRA_NO,0,0,0 FROM SICILAY M, HESAPDET D WHERE %1 AND %2 AND %3 "
                "AND NOT EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE %4 AND P.SICILNO=M.SICILNO AND P.TIP=D.TIP AND "
                "P.SIRA_NO=D.SIRA_NO)",
                Raw(Condition(u"M")), Raw(Condition(u"D")), Raw(itemCondition), month.Condition(u"P")));
    }

    // Copies the steps by which an item pays more after some years of service. Without them the copy would pay less.
    void CopyServiceYears(const Code& from, const QString& targetItemCondition, const QString& sourceItemCondition,
                          const OtherValues& key) const {
        const QString target = Sql(u"%1 AND %2", Raw(Condition()), Raw(targetItemCondition));
        const QString source = Sql(u"%1 AND %2", Raw(from.Condition()), Raw(sourceItemCondition));
        // If source and target are the same rows, the DELETE below would destroy the steps before
        // they could be copied.
        if (target == source) return;
        ExecuteSql(u"DELETE FROM HESAPCALSURE WHERE "_s + target);
        ExecuteSql(CopyRowsSql(u"HESAPCALSURE"_s, {source}, key));
    }

    // If an item now counts hours instead of days, or the other way round, the values on its lines are converted.
    void ConvertValues(ItemKey item, const QString& multiplierBefore, const QString& multiplierNow) const {
        if (multiplierBefore == multiplierNow) return;
        // The length of a working day comes from the wage code and the company. In
        // CopySchemeToCompany this runs before HESAP is overwritten, so there it is still the
        // target's old setting.
        const double hours =
            GetDailyHours(ReadNumber(u"SELECT GUNLUK_SAAT FROM HESAP WHERE "_s + Condition()),
                          ReadNumber(Sql(u"SELECT GUNLUK_SAAT FROM SIRKET WHERE ISYERI=%1", month.company)));
        // Lines without a value have nothing to convert. The wage kind is read for each employee,
        // because the meaning of a multiplier can depend on it.
        for (const TXQuery& line : Rows(
                 Sql(u"SELECT M.SICILNO, M.UCRET_NEVI, P.DEGER FROM SICILAY M, PUANTAJ P WHERE %1 AND %2 AND P.SICILNO="
                     "M.SICILNO AND %3 AND P.DEGER<>0 AND EXISTS (%4 AND D.SSK_GUN<>'H')",
                     Raw(Condition(u"M")), month.Condition(u"P"), item.Condition(u"P"), Raw(ItemOfRowSql(u"P"_s))))) {
            const char wageKind = Letter(line, u"UCRET_NEVI");
            const double value =
                ConvertValue(Amount(line, u"DEGER"), {multiplierBefore, wageKind}, {multiplierNow, wageKind}, hours);
            ExecuteSql(LineUpdate(month.Employee(Text(line, u"SICILNO")), item, Sql(u"DEGER=%1", value)));
        }
    }

    // Lets the database function calculate the amounts of the selected lines. The net amounts of
    // kinds 1 and 2 are cleared on the way, which is why NetsBeforeCopy must have read them
    // earlier. StoreAmountsAsAgreedNets enters the new ones afterwards.
    void CalculateAmounts(const QString& lineCondition) const {
        TXQuery period(nullptr);
        period.RecSQL(Sql(u"SELECT HESAPLANDI, HESAPLANACAK FROM SIRKETAYOTR WHERE ISYERI=%1", month.company));
        {
            // Lives only as long as the UPDATE. The wage rounding is settled after the end of this
            // block.
            const UnchangedPayroll unchanged;
            ExecuteSql(
                Sql(u"UPDATE PUANTAJ SET NETI=CASE WHEN TIP<=2 THEN 0 ELSE NETI END, "
                    "TUTAR=%1tutarhesapla(isyeri,sicilno,yil,ay,ayici,tip,sira_no,%2,%3,deger,'H',%4,'H') WHERE %5 AND "
                    "%6",
                    Raw(GetDboPrefix()), Count(period, u"HESAPLANDI"), Count(period, u"HESAPLANACAK"), AmountDecimals(),
                    Raw(LinesCondition()), Raw(lineCondition)));
        }
        SettleWageRounding(month, Sql(u"M.HESAPKODU=%1", name));
    }

    // For items that are agreed as net amounts, the calculated amount is itself the net. This must
    // follow CalculateAmounts, which has just written TUTAR and cleared NETI.
    void StoreAmountsAsAgreedNets(const QString& lineCondition) const {
        ExecuteSql(Sql(u"UPDATE PUANTAJ SET NETI=TUTAR WHERE %1 AND %2 AND TIP<>4 AND EXISTS (%3 AND %4)",
                       Raw(LinesCondition()), Raw(lineCondition), Raw(ItemOfRowSql(u"PUANTAJ"_s)),
                       IsNetWithoutFormulaCondition()));
    }

    void RunScripts() const {
        // The scripts belong to the target company, which need not be the one the user works in,
        // so it is entered for the duration of the call.
        const InCompany visit(month.company);
        TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, month.company, month.year,
                                                                          month.month, 0);
    }
};

// The lines that had a net amount before a copy calculated them again. Settle keeps the nets that still apply, with
// their gross, and finds the gross of changed ones.
class NetsBeforeCopy {
public:
    // Must be created before the copy changes a line, because CalculateAmounts clears the net
    // amounts that are read here.
    explicit NetsBeforeCopy(const CompanyMonth& month) : month_(month) {
        for (const TXQuery& line : Rows(Sql(
                 u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND TIP IN (1,2) AND NETI>0",
                 month.Condition())))
            lines_[Text(line, u"SICILNO")].emplace_back(ItemKey::OfRow(line), LineAmounts::OfRow(line));
    }

    // Compares each remembered line with its present state and passes the changed ones to
    // GrossedNets. The gross amounts are found once per employee, after all of his lines have been
    // looked at. Nothing may change the lines afterwards, so this is the last step of a copy.
    void Settle() const {
        const InCompany visit(month_.company);
        const TBordroGlobalQueries parameters(month_);
        for (const auto& [number, lines] : lines_) {
            const EmployeeMonth his = month_.Employee(number);
            const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters, number, month_.company);
            GrossedNets nets(his);
            for (const auto& [item, before] : lines) {
                const LineAmounts now = ReadLine(his, item);
                // If the net is unchanged, only a formula has run again. This also happens to items that were not
                // copied.
                const LineChange what = now.neti == before.neti ? LineChange::Amount : LineChange::Item;
                // An unchanged line already has the gross that belongs to its net amount.
                if (now != before) nets.Calculate(*SicilAy, parameters.xqPerGenel(), item, before, now.deger, what);
            }
            nets.GrossUp(*SicilAy);
        }
    }

private:
    const CompanyMonth month_;
    std::map<QString, std::vector<std::pair<ItemKey, LineAmounts>>> lines_;  // by employee
};

// The settings from which an item's amount follows, by the item's kind and number.
std::map<ItemKey, QStringList> ReadAmountRules(const Code& code) {
    // The first query's order of columns matters to the callers: positions 0 and 1 are kind and
    // number, and position 2 is the multiplier CARPAN. GUNHES is reduced to whether it is X, so
    // that its other values don't count as a difference.
    std::map<ItemKey, QStringList> rules;
    for (const TXQuery& row :
         Rows(u"SELECT TIP, SIRA_NO, CARPAN, ISCI, MEMUR, CASE GUNHES WHEN 'X' THEN 1 END, SSK_GUN, "
              "YARDIMAYI, GV_MUAF, IYEDEK2 FROM HESAPDET WHERE "_s +
              code.Condition())) {
        QStringList& rule = rules[ItemKey::OfRow(row)];
        for (const TField* field : row.Fields()) rule.append(field->AsString());
    }
    // The steps are appended in the order of their years, so two items have equal lists only if
    // their steps are equal, too. An item with two steps has 10 + 2 * 3 = 16 entries.
    for (const TXQuery& row : Rows(u"SELECT TIP, SIRA_NO, YILSAY, ISCICARPAN, MEMURCARPAN FROM HESAPCALSURE WHERE "_s +
                                   code.Condition() + u" ORDER BY TIP, SIRA_NO, YILSAY"_s)) {
        const auto rule = rules.find(ItemKey::OfRow(row));
        // Steps whose item doesn't exist have no amount to influence.
        if (rule == rules.end()) continue;
        // Kind and number are already at the start of the list.
        for (const TField* field : row.Fields() | std::views::drop(2)) rule->second.append(field->AsString());
    }
    return rules;
}

// Selects the lines of an item whose rule changes. Where both rules pay by a value, an amount that was typed without
// one stays.
QString ChangedItemCondition(ItemKey item, const QString& multiplierBefore, const QString& multiplierNow) {
    // An amount typed without a value would be lost if it were calculated from that missing value.
    const bool keepsTyped = PaysByValue(multiplierBefore) && PaysByValue(multiplierNow);
    return Sql(u"(%1%2)", item.Condition(), Raw(keepsTyped ? u" AND NOT "_s + IsTypedCondition : QString()));
}

// Selects the lines whose items will give another amount. All others keep their amounts, which may have been typed,
// imported or grossed up.
QString ChangedLinesCondition(const Code& from, const Code& to) {
    // The target's present settings are "before" and the source's are "now", since the target is
    // about to take them over. This must therefore run while the target is still untouched.
    TXQuery codeBefore(nullptr), codeNow(nullptr);
    codeBefore.RecSQL(u"SELECT * FROM HESAP WHERE "_s + to.Condition());
    codeNow.RecSQL(u"SELECT * FROM HESAP WHERE "_s + from.Condition());
    // Names the multipliers whose amounts change with the settings of the wage code itself, even
    // if the item stays as it is.
    const QString followKinds = MultipliersOfChange(codeBefore, codeNow);
    // Starts with a condition that is never true, so that each item can be added with OR. If
    // nothing changes, "(1=2)" remains and selects no lines.
    QString changed = u"(1=2"_s;
    const auto before = ReadAmountRules(to);
    // Goes through the source's items only. Items that just the target has are deleted together
    // with their lines. If the target doesn't have the wage code yet, each item counts as changed.
    for (const auto& [item, rule] : ReadAmountRules(from)) {
        // The check for an empty multiplier below is needed because QString::contains finds an
        // empty string in any text.
        const QString& kind = rule[2];
        const auto held = before.find(item);
        if (held == before.end() || held->second != rule || (!kind.isEmpty() && followKinds.contains(kind)))
            changed += u" OR "_s + ChangedItemCondition(item, held == before.end() ? QString() : held->second[2], kind);
    }
    return changed + u')';
}

// Checks all rights before the first statement, since half a copy would leave payroll lines without their items.
void ForEachTarget(BatchRun& run, const std::vector<CompanyMonth>& companies, std::initializer_list<ChangeKind> rights,
                   const std::function<void(const CompanyMonth&)>& copy) {
    for (const CompanyMonth& month : companies) {
        run.DemandRightInCompany(month.company);
        for (const ChangeKind right : rights) DemandRight(right, month);
    }
    // The companies are copied within one Together. If one fails, the exception leaves it and the
    // remaining companies are not tried.
    run.Together([&] {
        for (const CompanyMonth& month : companies) try {
                copy(month);
            } catch (Exception& error) {
                // Puts the company in front of the message, since the user chose several and the
                // original text need not name one. The exception is caught by reference, so the
                // rethrown one carries the new text.
                error.SetMessage(u"İşyeri: %1\r\n%2"_s.arg(month.company, error.Message()));
                throw;
            }
    });
}

// Makes the target's wage code equal to the source's, including items that the source lacks, which
// are removed. The differences, the old net amounts and the conversions come first, because they
// need the target's old rules. Then follow the items, their lines, the amounts, the scripts and
// finally the nets.
void CopySchemeToCompany(const BatchRun& run, const Code& from, const Code& to) {
    const auto show = [&](QStringView step) { run.Show(to.month.company + step.toString()); };
    const QString changed = ChangedLinesCondition(from, to);
    const NetsBeforeCopy nets(to.month);
    const auto rules = ReadAmountRules(from);
    // Only items on both sides are converted. The others are either deleted below or get new lines
    // with zeros.
    for (const auto& [item, rule] : ReadAmountRules(to))
        if (const auto now = rules.find(item); now != rules.end()) to.ConvertValues(item, rule[2], now->second[2]);
    show(u" HesapDet tablosu siliniyor...");
    // These items must go before OverwriteRows, which would find no source row for them and fill
    // their columns with NULL.
    ExecuteSql(Sql(u"DELETE FROM HESAPDET WHERE %1 AND NOT EXISTS (%2)", Raw(to.Condition()),
                   Raw(from.ItemOfRowSql(u"HESAPDET"_s))));
    show(u" puantaj tablosu siliniyor...");
    // Looks at the target's remaining items, so it must come after the deletion above.
    ExecuteSql(Sql(u"DELETE FROM PUANTAJ WHERE %1 AND NOT EXISTS (%2)", Raw(to.LinesCondition()),
                   Raw(to.ItemOfRowSql(u"PUANTAJ"_s))));

    show(u" çalışıyor !..");
    if (HasWageCode(to.month, to.name))
        OverwriteRows(u"HESAP"_s, to.Condition(), from.Condition(u"A"), WageCodeKeyColumns);
    else
        ExecuteSql(CopyRowsSql(u"HESAP"_s, {from.Condition()}, to.Key()));
    CopyLeaveAndSeverance(from.month.company, from.name, to.month.company, to.name);
    show(u" hesapdet tablosu güncelleniyor!");
    OverwriteRows(u"HESAPDET"_s, to.Condition(),
                  from.Condition(u"A") + u" AND A.TIP=HESAPDET.TIP AND A.SIRA_NO=HESAPDET.SIRA_NO"_s, ItemKeyColumns);
    show(u" hesapdet tablosunda tanımlı olmayan kayıtlar oluşturuluyor!");
    // Adds the items that the update couldn't reach because the target doesn't have them. The
    // condition compares the source's rows with the target's items.
    ExecuteSql(CopyRowsSql(u"HESAPDET"_s,
                           {Sql(u"%1 AND NOT EXISTS (%2)", Raw(from.Condition()), Raw(to.ItemOfRowSql(u"HESAPDET"_s)))},
                           to.Key()));
    to.CopyServiceYears(from, u"1=1"_s, u"1=1"_s, to.Key());

    show(u" olmayan puantajlar tanımlanıyor!");
    to.AddMissingLines(u"1=1"_s);
    show(u" puantajlar güncelleniyor!");
    // `changed` was put together before the copy, but selects lines only now, so it also covers
    // those that were just added for new items.
    to.CalculateAmounts(changed);
    show(u" puantaj netleri güncelleniyor!");
    to.StoreAmountsAsAgreedNets(changed);
    show(u" varsa tanımlı scriptler çalışıyor!");
    to.RunScripts();
    nets.Settle();
    show(u" kopyalama yapıldı!");
}

// Copies one item, possibly to another number of the same kind. Unlike the copy of a whole wage
// code, it leaves the target's other items and the wage code's own settings as they are.
void CopyItemToCompany(BatchRun& run, const ItemCopy& copy, const Code& from, const Code& to) {
    const auto show = [&](QStringView step) { run.Show(to.month.company + step.toString()); };
    const auto item = [&](int number) { return ItemKey{copy.kind, number}.Condition().text; };
    const QString source = from.Condition() + u" AND "_s + item(copy.sourceNumber);
    const QString target = to.Condition() + u" AND "_s + item(copy.targetNumber);
    const auto ruleOf = [&](const Code& code, int number) {
        // The numbers may differ although the rules are equal, for example when item 3 is copied
        // to 5. Without them the multiplier is at position 0.
        return ReadAmountRules(code)[{copy.kind, number}].mid(2);  // without its kind and number
    };
    const QStringList now = ruleOf(from, copy.sourceNumber), before = ruleOf(to, copy.targetNumber);
    const NetsBeforeCopy nets(to.month);
    // The copied row must get the target's number. Its kind stays the same, as both items are of
    // `copy.kind`.
    OtherValues key = to.Key();
    key.emplace(u"SIRA_NO"_s, copy.targetNumber);
    const auto copyServiceYears = [&] {
        to.CopyServiceYears(from, item(copy.targetNumber), item(copy.sourceNumber), key);
    };
    if (HasRow(u"SELECT TIP FROM HESAPDET WHERE "_s + target)) {
        show(u" şirketindeki kykm bilgileri güncelleniyor...");
        OverwriteRows(u"HESAPDET"_s, target, source, ItemKeyColumns);
        copyServiceYears();
    } else if (copy.createsMissing) {
        show(u" şirketinde belirtilen kykm tanımlı değilse oluşturuluyor...");
        ExecuteSql(CopyRowsSql(u"HESAPDET"_s, {source}, key));
        copyServiceYears();
    } else {
        run.Note(
            u"İşyeri %1: kalem kopyalanmadı, çünkü hedef hesap kodunda tanımlı değil. Tanımlansın isterseniz "
            "\"Hedef KYKM tanımlı değilse yeni kayıt oluşturulsun mu\" kutusunu işaretleyip yeniden "
            "kopyalayınız."_s.arg(to.month.company));
    }
    show(u" şirketinde olmayan puantajlar ekleniyor..");
    to.AddMissingLines(Sql(u"D.TIP=%1", copy.kind));
    // With equal rules the amounts stay as they are, including those that were typed or imported.
    if (now != before) {
        // If the target didn't have the item, `before` is empty, and value(0) gives an empty
        // string where an index would be out of range.
        const QString changed = ChangedItemCondition({copy.kind, copy.targetNumber}, before.value(0), now.value(0));
        to.ConvertValues({copy.kind, copy.targetNumber}, before.value(0), now.value(0));
        show(u" şirketinde puantaj tutarları yeniden hesaplanıyor..");
        to.CalculateAmounts(changed);
        show(u" şirketinde puantaj netleri oluşturuluyor..");
        to.StoreAmountsAsAgreedNets(changed);
    }
    show(u" şirketinde puantaj scriptleri çalıştırılıyor..");
    to.RunScripts();
    nets.Settle();
}

// The columns with logins and their servers. Each company keeps its own.
const QStringList CredentialColumns =
    u"YEDEK2 ENTEGRE_DB_NAME ENTEGRE_DB_USERNAME ENTEGRE_DB_PASSWORD SMTPSNAME SMTPUNAME SMTPUPWD"_s.split(u' ');

// A kind of parameters with its table. `validFor` tells which columns besides the company identify
// its rows: none, the year, or year and month.
struct ParameterSet {
    QString name, table;
    enum { AnyTime, OneYear, OneMonth } validFor;

    static ParameterSet Of(ParameterKind kind, int year) {
        switch (kind) {
            case ParameterKind::MidMonth: return {u"Ay Ortası Parametre Değişikliği"_s, u"TBLAYORTASI"_s, AnyTime};
            case ParameterKind::TaxBrackets: return {u"Gelir Vergisi Tablosu"_s, u"TBLGELIR"_s, OneYear};
            case ParameterKind::CompanySettings: return {u"Şirket Özel Parametreleri"_s, u"TBLKODPRM"_s, AnyTime};
            case ParameterKind::ExpenseTable:
                // The table of rates applies from 2005 on, the table of brackets up to 2004.
                return {u"Gider İndirimine Esas Tablo"_s, year > 2004 ? u"TBLVERGIIADE"_s : u"TBLOZGELIR"_s, OneYear};
            case ParameterKind::Legal: break;
        }
        return {u"Yasal Parametreler"_s, u"TBLGLOB"_s, OneMonth};
    }

    QString Condition(const CompanyMonth& month) const {
        return Sql(u"ISYERI=%1", month.company) + (validFor != AnyTime ? Sql(u" AND YIL=%1", month.year) : QString()) +
               (validFor == OneMonth ? Sql(u" AND AY=%1", month.month) : QString());
    }

    // A year's row is created empty as soon as somebody works in that year, so it counts only once it has an amount.
    bool IsFilledIn(const CompanyMonth& month) const {
        // For sets of one year a row counts only with a number other than zero. The year itself is
        // left out, since it would make each row look filled in. For the other sets any row will
        // do.
        for (const TXQuery& row : Rows(Sql(u"SELECT * FROM %1 WHERE %2", Raw(table), Raw(Condition(month)))))
            if (validFor != OneYear || std::ranges::any_of(row.Fields(), [](const TField* field) {
                    return field->IsNumber() && !SameName(field->FieldName, u"YIL") && field->AsFloat() != 0;
                }))
                return true;
        return false;
    }

    void Kopyala(const CompanyMonth& from, const CompanyMonth& to) const {
        OtherValues own = {{u"ISYERI"_s, to.company}};
        if (table == u"TBLKODPRM") {
            // The company's settings say by which codes leave is earned, so the leave tables of these codes are copied,
            // too.
            for (const TXQuery& code : Rows(Sql(u"SELECT KOD FROM IZINTANIM WHERE ISYERI=%1", from.company)))
                CopyLeaveTable(from.company, Text(code, u"KOD"), to.company, Text(code, u"KOD"));
            // An existing row is updated rather than replaced, since deleting it would also delete
            // the company's own logins.
            if (HasRow(u"SELECT ISYERI FROM TBLKODPRM WHERE "_s + Condition(to)))
                return OverwriteRows(table, Condition(to), Condition(from),
                                     CredentialColumns + QStringList{u"ISYERI"_s});
            // A new row starts without logins, so that those of the source company don't get into
            // another one.
            for (const QString& column : CredentialColumns) own.emplace(column, Raw(u"NULL"_s));
        }
        ExecuteSql(Sql(u"DELETE FROM %1 WHERE %2", Raw(table), Raw(Condition(to))));
        ExecuteSql(CopyRowsSql(table, {Condition(from)}, own));
        // The treasury's premium points are entered with the legal parameters, but stored in another table.
        if (const double points = TreasuryPoints(from); table == u"TBLGLOB" && points != TreasuryPoints(to))
            StoreTreasuryPoints(to, points);
    }
};

}  // namespace

bool HasWageCode(const CompanyMonth& month, const QString& code) {
    return HasRow(u"SELECT HESAPKODU FROM HESAP WHERE "_s + Code{month, code}.Condition());
}

// Checks each company twice before copying: its open month must be the source's unless other
// months are included, and an existing wage code is replaced only on request. A company that fails
// a check gets a note, and the others are still copied.
void CopyWageCode(BatchRun& run, const WageCodeCopy& copy, const std::vector<CompanyMonth>& companies) {
    run.Show(CopyStartedText);
    const Code from{CompanyMonth::Current(), copy.source};
    const auto toCompany = [&](const CompanyMonth& month) {
        if (month.Number() != from.month.Number() && !copy.includesOtherMonths)
            run.Note(
                u"İşyeri %1: hesap kodu kopyalanmadı, çünkü açık ayı (%2) bulunduğunuz işyerininkinden farklı."_s.arg(
                    month.company, month.Caption()));
        else if (!copy.overwritesExisting && HasWageCode(month, copy.target))
            run.Note(u"İşyeri %1: hesap kodu kopyalanmadı, çünkü bu işyerinde %2 hesap kodu zaten var."_s.arg(
                month.company, copy.target));
        else
            CopySchemeToCompany(run, from, {month, copy.target});
    };
    // Overwriting removes items and lines, so it needs the rights to change and delete as well.
    // Otherwise companies that already have the wage code are skipped, and the right to insert is
    // enough.
    if (copy.overwritesExisting)
        ForEachTarget(run, companies, {ChangeKind::Insert, ChangeKind::Change, ChangeKind::Delete}, toCompany);
    else
        ForEachTarget(run, companies, {ChangeKind::Insert}, toCompany);
}

void CopyItem(BatchRun& run, const ItemCopy& copy, const std::vector<CompanyMonth>& companies) {
    run.Show(CopyStartedText);
    const Code from{CompanyMonth::Current(), copy.source};
    ForEachTarget(run, companies, {ChangeKind::Insert, ChangeKind::Change}, [&](const CompanyMonth& month) {
        const Code to{month, copy.target};
        // Within the same wage code a copy makes sense only to another number.
        if (to == from && copy.sourceNumber == copy.targetNumber)
            run.Note(u"İşyeri %1: kalem kopyalanmadı, çünkü kaynak ile hedef aynı."_s.arg(month.company));
        else if (!HasWageCode(month, copy.target))
            run.Note(u"İşyeri %1: kalem kopyalanmadı, çünkü bu işyerinde %2 hesap kodu yok."_s.arg(month.company,
                                                                                                   copy.target));
        else
            CopyItemToCompany(run, copy, from, to);
    });
}

// Decides once, by the current company, which sets are copied. A set that isn't filled in there is
// left out with a note, since it would replace the other companies' parameters by empty ones.
void CopyParameters(BatchRun& run, const std::vector<ParameterKind>& kinds,
                    const std::vector<CompanyMonth>& companies) {
    const CompanyMonth from = CompanyMonth::Current();
    std::vector<ParameterSet> sets;
    for (const ParameterKind kind : kinds) {
        const ParameterSet set = ParameterSet::Of(kind, from.year);
        if (set.IsFilledIn(from))
            sets.push_back(set);
        else
            run.Note(u"%1 kopyalanmadı, çünkü bulunduğunuz işyerinde tanımlı değil."_s.arg(set.name));
    }
    // No rights to payroll changes are demanded here, only the right to run in each company.
    ForEachTarget(run, companies, {}, [&](const CompanyMonth& to) {
        for (const ParameterSet& set : sets) {
            run.Show(u"%1 ÇALIŞIYOR !... %2"_s.arg(to.company, set.table));
            set.Kopyala(from, to);
        }
    });
}
