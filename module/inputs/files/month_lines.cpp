/*
 * Keeps one company's month in memory while a file is imported into it. The constructor reads the
 * employees, wage codes, item definitions, employments and the payroll lines of the requested
 * items in bulk, and the lookups then work on these copies. Set and KeepNetIfUnchanged alter
 * lines_ and note each changed key in changed_. WriteChanges puts those lines into the database,
 * either before a calculation that depends on stored data or from Store. Store comes last, because
 * it also grosses up what nets_ has collected and settles the wage rounding of the employees in
 * withNewDays_.
 */
#include "module/inputs/files/month_lines.h"

#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/days/employed_days.h"
#include "module/engine/days/line_days.h"

namespace {

// The month's condition stands in the join and not in WHERE, so an employee without a SICILAY row
// in this month is still returned, with empty month columns. ReasonForNoPay recognises him by the
// empty YIL.
QString EmployeesSql(const CompanyMonth& month) {
    return Sql(
        u"SELECT S.ISYERI, S.SICILNO, S.GIRISTAR, S.CIKISTAR, M.YIL, M.AY, M.AYICI, M.HESAPKODU, M.ISCI_MEMUR, "
        "M.UCRET_NEVI, M.UCRETI, M.NETTENGIT, M.NETI, M.COCUK_ADEDI, M.OKUL_ONCESI_COCUK, M.ILKOKUL_COCUK, "
        "M.ORTA_COCUK, M.LISE_COCUK, M.YUKSEK_COCUK, M.MEDENIHAL, M.SENDIKA, M.BORCTAK, M.BORCFAIZ FROM SICIL S LEFT "
        "OUTER JOIN SICILAY M ON (%1 AND M.SICILNO = S.SICILNO) WHERE S.ISYERI = %2",
        month.Condition(u"M"), month.company);
}

}  // namespace

MonthLines::MonthLines(const CompanyMonth& month, const std::set<ItemKey>& items)
    : month_(month),
      parameters_(month),
      employees_(EmployeesSql(month), {u"SICILNO"_s}),
      codes_(Sql(u"SELECT * FROM HESAP WHERE %1", month.Condition()), {u"HESAPKODU"_s}),
      definitions_(Sql(u"SELECT * FROM HESAPDET WHERE %1", month.Condition()),
                   {u"HESAPKODU"_s, u"TIP"_s, u"SIRA_NO"_s}),
      employments_(Employments::OfCompany(month.company)) {
    // Taken from HESAPDET and not from the wage codes, so HasItems is false for a wage code that
    // has no item defined in this month.
    for (const TXQuery& code : Rows(Sql(u"SELECT DISTINCT HESAPKODU FROM HESAPDET WHERE %1", month.Condition())))
        codesWithItems_.insert(KeyOfWageCode(code));
    QStringList ofItems;
    // Each item's condition gets its own brackets, because they are joined with OR. The set must
    // hold at least one item, or the brackets in the statement below would stay empty.
    for (const ItemKey item : items) ofItems.append(u'(' + item.Condition().text + u')');
    for (const TXQuery& line :
         Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND (%2)", month.Condition(),
                  Raw(ofItems.join(u" OR ")))))
        lines_[KeyOf(line, ItemKey::OfRow(line))] = LineAmounts::OfRow(line);
}

QString MonthLines::ReasonForNoPay(const TDataSet& employee) const {
    const QString number = Text(employee, u"SICILNO");
    // Employment is checked before the month's row. Someone whose employment began by the last day
    // of the month but has no days in it has left; otherwise he has not started yet.
    if (!WorksInMonth(number))
        return employments_.value(DatabaseKey(number)).LatestBegunBy(month_.LastDay())
                   ? u"Personel işten ayrılmış."_s
                   : u"Personel bu ay henüz işe girmemiş."_s;
    return Count(employee, u"YIL") == 0 ? u"Personelin bu ay puantajı yok."_s : QString();
}

const TDataSet* MonthLines::FindDefinition(const TDataSet& employee, ItemKey item) const {
    if (!FindWageCode(employee)) return nullptr;
    return definitions_.Find({Text(employee, u"HESAPKODU"), QString::number(item.kind), QString::number(item.number)});
}

std::optional<LineAmounts> MonthLines::Line(const TDataSet& employee, ItemKey item) const {
    const auto line = lines_.find(KeyOf(employee, item));
    return line == lines_.end() ? std::nullopt : std::optional(line->second);
}

LineAmounts MonthLines::CalculateLine(const TDataSet& employee, ItemKey item, const LineAmounts& line, Wage wage) {
    const TDataSet* definition = FindDefinition(employee, item);
    if (!definition) return line;
    if (Letter(*definition, u"CARPAN") == 'X') WriteChanges();  // a formula reads the stored lines
    // Only gross earnings whose definition doesn't have SSK_GUN 'H' put the employee on the list
    // for which Store settles the wage rounding.
    if (wage == Wage::Gross && item.kind == Earning && Letter(*definition, u"SSK_GUN") != 'H')
        withNewDays_.insert(Text(employee, u"SICILNO"));
    const TDataSet& Sirket = parameters_.xqPerGenel();
    return CalculateAmountsOfLine({*definition, employee, employee, *FindWageCode(employee), Sirket}, line, wage,
                                  Count(Sirket, u"HESAPLANDI") != 0);
}

// Works on the stored month of the employee, so pending changes of other lines have to be in the
// database first. The given line itself is passed in and not stored here.
double MonthLines::CalculateLineGross(const TDataSet& employee, ItemKey item, const LineAmounts& line) {
    WriteChanges();
    const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters_, Text(employee, u"SICILNO"), month_.company);
    return GrossOfLine(*SicilAy, parameters_.Parameters(), item, line);
}

void MonthLines::Set(const TDataSet& employee, ItemKey item, const LineAmounts& amounts) {
    const LineKey key = KeyOf(employee, item);
    // The line must have been read by the constructor, as at() throws for an unknown key. Equal
    // amounts mark nothing. After several changes only the last amounts are written, because
    // changed_ holds the key and number but no amounts.
    if (std::exchange(lines_.at(key), amounts) != amounts) changed_[key] = Text(employee, u"SICILNO");
}

void MonthLines::KeepNetIfUnchanged(const TDataSet& employee, ItemKey item, const LineAmounts& newAmounts,
                                    LineChange what) {
    const TDataSet* definition = FindDefinition(employee, item);
    // With a definition the line must already exist, since the result of Line is dereferenced
    // without a test. Without a definition the new amounts are taken as they are.
    const RecalculatedLine line = definition
                                      ? ::KeepNetIfUnchanged(*definition, *Line(employee, item), newAmounts, what)
                                      : RecalculatedLine{newAmounts};
    Set(employee, item, line.amounts);
    const EmployeeMonth his = month_.Employee(Text(employee, u"SICILNO"));
    // The employee gets one GrossedNets, made at his first such line; later lines are added to the
    // same one. The gross itself waits for Store, when all his other lines are known.
    if (line.lacksGross) nets_.try_emplace(his.employee, his).first->second.AddLineWithoutGross(item);
}

std::optional<QString> MonthLines::ExcessDaysText(const TDataSet& employee) {
    WriteChanges();
    const QString number = Text(employee, u"SICILNO");
    const TDataSet& Sirket = parameters_.xqPerGenel();
    const TDataSet* code = FindWageCode(employee);
    const double paid = SumLineDays(
        month_.Employee(number),
        {.wageKind = Letter(employee, u"UCRET_NEVI"),
         .dailyHours = GetDailyHours(code ? Amount(*code, u"GUNLUK_SAAT") : 0, Amount(Sirket, u"GUNLUK_SAAT")),
         .ofAllParts = true,
         .daysOfMonthItem = 1});
    const int employed = CountEmployedDays(month_.Employee(number)).days;
    // Days derived from hours can miss a whole number by a tiny fraction. A sum of 30.0000000001
    // still passes for 30 employed days, while 30.5 is reported.
    constexpr double roundingOfHours = 1e-9;
    if (paid <= employed + roundingOfHours) return std::nullopt;
    return u"Toplam Puantaj Günü: %1 Personel Çalışma Günü: %2"_s.arg(FloatToText(paid)).arg(employed);
}

void MonthLines::WriteChanges() {
    if (changed_.empty()) return;
    TXQuery query(nullptr);
    for (const auto& [key, number] : std::exchange(changed_, {}))
        query.Execute(LineUpdate(month_.Employee(number), key.second, lines_.at(key)));
}

void MonthLines::Store() {
    // The changed lines go first, so that grossing up and the rounding after it work on the final
    // stored amounts.
    WriteChanges();
    for (auto& [number, nets] : nets_)
        nets.GrossUp(*TBordroSicilAy::YeniSicilAyQuery(parameters_, number, month_.company));
    SettleWageRoundingOf(month_, std::exchange(withNewDays_, {}).values());
}
