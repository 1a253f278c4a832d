#include "module/utilities/payroll_lines.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/line_amounts.h"

PayrollItem PayrollItem::OfRow(const TDataSet& row) { return {Count(row, u"TIP"), Count(row, u"SIRA_NO")}; }

Raw PayrollItem::Condition(QStringView table) const {
    const Raw prefix{table.isEmpty() ? QString() : table.toString() + u'.'};
    return {Sql(u"%1TIP = %2 AND %1SIRA_NO = %3", prefix, kind, number)};
}

QString PayrollItem::Caption() const {
    constexpr int kindTexts[] = {492, 493, 494, 524};
    return GetIdText(kindTexts[std::clamp<int>(kind, EarningKind, ExemptionKind) - 1]) + u' ' + QString::number(number);
}

QString PayrollItem::NotInPayroll() const { return u"bu ayın puantajında %1 satırı yok."_s.arg(Caption()); }

std::optional<QString> PayrollItem::Name() const {
    return ReadText(Sql(u"SELECT %1 FROM KYKM_AD WHERE %2",
                        Raw(Session().Zelvar_Dil() == 0 ? u"KYKM_ADI"_s : u"KYKM_ADI2"_s), Condition()));
}

LineValues LineValues::OfRow(const TDataSet& line) {
    return {Amount(line, u"DEGER"), Amount(line, u"TUTAR"), Amount(line, u"NETI")};
}

QString LineValues::Assignments() const { return Sql(u"DEGER = %1, TUTAR = %2, NETI = %3", value, amount, net); }

ItemLines::ItemLines(const CompanyMonth& month, PayrollItem item) {
    for (const TXQuery& line : Rows(Sql(u"SELECT SICILNO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND %2",
                                        month.Condition(), item.Condition())))
        lines_[Text(line, u"SICILNO").trimmed()] = LineValues::OfRow(line);
}

const LineValues* ItemLines::Of(const QString& employee) const {
    const auto found = lines_.find(employee.trimmed());
    return found == lines_.end() ? nullptr : &found->second;
}

std::shared_ptr<const TXQuery> DefinitionOf(const TDataSet& SicilAy, PayrollItem item) {
    const CompanyMonth month = CompanyMonth::OfRow(SicilAy);
    const QString select =
        Sql(u"SELECT D.*, H.GUNLUK_SAAT, H.COCUK_LIM FROM HESAPDET D, HESAP H WHERE %1 AND %2 AND D.HESAPKODU = %3 AND "
            "H.HESAPKODU = %3 AND %4",
            month.Condition(u"D"), month.Condition(u"H"), Text(SicilAy, u"HESAPKODU"), item.Condition(u"D"));
    return UnchangedPayroll::Once(select, [&]() -> std::shared_ptr<const TXQuery> {
        const auto definition = std::make_shared<TXQuery>(nullptr);
        return definition->RecSQL(select) ? definition : nullptr;
    });
}

bool IsNetAgreed(const TDataSet& SicilAy) { return IsYes(SicilAy, u"NETTENGIT") && Amount(SicilAy, u"NETI") > 0; }

puantaj_record CalculatedMonth(const TDataSet& SicilAy, const TBordroGlobalQueries& queries) {
    puantaj_record Pj;
    CalculateBrut2Net(Pj, queries.Parameters(),
                      {.SicilNo = Text(SicilAy, u"SICILNO"), .SimdikiAyIci = Count(queries.xqPerGenel(), u"KACAYICI")});
    return Pj;
}

std::unique_ptr<TDataSet> ScratchLineOf(const TDataSet& SicilAy, PayrollItem item, const LineValues& values) {
    auto line = MakeScratchLine(Text(SicilAy, u"ISYERI"), Text(SicilAy, u"SICILNO"), item.kind, item.number);
    line->FieldByName(u"DEGER")->SetAsFloat(values.value);
    line->FieldByName(u"TUTAR")->SetAsFloat(values.amount);
    line->FieldByName(u"NETI")->SetAsFloat(values.net);
    return line;
}

LineValues WithAmount(const TDataSet& SicilAy, const TDataSet& definition, const LineValues& values, ByWage wage,
                      const TDataSet& Sirket) {
    const auto line = ScratchLineOf(SicilAy, PayrollItem::OfRow(definition), values);
    const auto calculate = wage == ByWage::Net ? SetLineValueAndAmount : CalculateLineAmount;
    calculate({*line, definition, SicilAy, SicilAy, definition, Sirket}, Count(Sirket, u"HESAPLANDI") != 0,
              Count(Sirket, u"HESAPLANACAK"));
    return LineValues::OfRow(*line);
}

double GrossOf(const TDataSet& SicilAy, PayrollItem item, const LineValues& values,
               const TBordroGlobalQueries& queries) {
    const auto line = ScratchLineOf(SicilAy, item, values);
    GrossUpKYKLine(*line, SicilAy, queries.Parameters());
    return Amount(*line, u"TUTAR");
}

QString LineUpdate(const EmployeeMonth& month, PayrollItem item, const QString& assignments) {
    return Sql(u"UPDATE PUANTAJ SET %1 WHERE %2 AND %3", Raw(assignments), month.Condition(), item.Condition());
}

void EmployeeStatements::Add(const QString& employee, const QString& statement) {
    if (statements_.size() >= size_) Send();
    if (statements_.isEmpty()) first_ = employee;
    last_ = employee;
    statements_.append(statement);
}

void EmployeeStatements::Send() {
    if (statements_.isEmpty()) return;
    try {
        ExecuteSql(u"Begin\r\n"_s + std::exchange(statements_, {}).join(u";\r\n") + u";\r\nEnd;"_s);
    } catch (Exception& error) {
        error.SetMessage(u"Personel: %1 - %2\r\n"_s.arg(first_, last_) + error.Message());
        throw;
    }
}
