#include "module/utilities/line_assignment.h"

#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/entry/day_items.h"
#include "module/entry/puantaj_giris.h"
#include "module/wagecodes/script_manager.h"

namespace {

constexpr qsizetype StatementsInBlock = 150;

struct FixedItem {
    ItemKey item;
    double value = 0;
    double amount = 0;
    double valueOfLine = 0;  // the value of the month's payroll line
    bool wasPaid = false;    // the item was already paid earlier in this month
};
using FixedItems = std::vector<FixedItem>;

// Returns the fixed items that have a value or an amount and a line in the month's payroll, by employee number.
std::map<QString, FixedItems> ReadFixedItems(const CompanyMonth& month, std::optional<ItemKey> only) {
    std::map<QString, FixedItems> items;
    for (const TXQuery& row : Rows(Sql(
             u"SELECT S.SICILNO, S.TIP, S.SIRA_NO, S.DEGER, S.TUTAR, P.DEGER DEGERPUA, CASE WHEN %4 THEN 1 ELSE 0 END "
             "ODENDI FROM SABITKYK S, PUANTAJ P WHERE S.ISYERI = %1 AND %2 AND P.SICILNO = S.SICILNO AND P.TIP = S.TIP "
             "AND P.SIRA_NO = S.SIRA_NO AND "
             "(S.TUTAR <> 0 OR S.DEGER <> 0) AND %3 ORDER BY S.SICILNO, S.TIP, S.SIRA_NO",
             month.company, month.Condition(u"P"), only ? only->Condition(u"S") : Raw(u"1 = 1"_s),
             PaidEarlierInMonthCondition(month, u"P"))))
        items[Text(row, u"SICILNO").trimmed()].push_back({ItemKey::OfRow(row), Amount(row, u"DEGER"),
                                                          Amount(row, u"TUTAR"), Amount(row, u"DEGERPUA"),
                                                          Count(row, u"ODENDI") == 1});
    return items;
}

char MultiplierOf(const TDataSet& definition) { return Letter(definition, u"CARPAN", ' '); }

class EmployeeAssignment {
public:
    EmployeeAssignment(const CompanyRun& company, const LineAssignment& wanted, EmployeeStatements& statements,
                       const TDataSet& SicilAy)
        : company_(company),
          wanted_(wanted),
          statements_(statements),
          SicilAy_(SicilAy),
          month_(EmployeeMonth::OfRow(SicilAy)) {}

    void AssignOneLine(ItemKey item, const LineAmounts* stored, const FixedItems& fixed) {
        const auto definition = DefinitionOf(SicilAy_, item);
        if (!definition) return;
        if (!stored) return company_.LeaveOut(month_.employee, NotInPayrollText(item));
        if (LacksWorkDays()) return Write(item, {});
        if (wanted_.source == LineAssignment::Fixed && !fixed.empty() &&
            WasPaidEarlier(fixed.front(), PriceKindsOfOneLine))
            return;

        LineAmounts line;
        switch (wanted_.source) {
            case LineAssignment::Value:
                line = CalculateFromValue(*definition, wanted_.days ? CountDays(*definition) : wanted_.enteredNumber,
                                          IsPay(item.kind));
                break;
            case LineAssignment::Amount:
                line = LineWithNewAmount(*definition, stored->deger,
                                         wanted_.paysCarriedNet ? CalculateCarriedNet() : wanted_.enteredNumber);
                if (wanted_.isNet) line.neti = line.tutar;
                break;
            case LineAssignment::Fixed:
                line = fixed.empty() ? CalculateWithoutFixedItem(*definition)
                                     : NetIfAgreed(*definition, CalculateFromFixedItem(*definition, fixed.front()));
                break;
        }
        Write(item,
              IsPay(item.kind) && (wanted_.isNet || FollowsFromNet(*definition)) ? GrossUpLine(item, line) : line);
    }

    void AssignAllFixedItems(FixedItems items) {
        std::erase_if(items, [this](const FixedItem& fixed) { return WasPaidEarlier(fixed, PriceKindsOfAllItems); });
        const bool lacksDays = !items.empty() && LacksWorkDays();
        // Each net is grossed up on top of the lines before it. So the amounts that an earlier run left are removed
        // first, or those of later lines would count, too.
        for (const FixedItem& fixed : items)
            if (lacksDays || IsNet(fixed))
                Write(fixed.item, {.deger = lacksDays || !FixesAmount(fixed) ? 0 : fixed.valueOfLine});
        if (lacksDays) return;
        for (const FixedItem& fixed : items) {
            const auto definition = DefinitionOf(SicilAy_, fixed.item);
            if (IsNet(fixed)) statements_.Send();  // the gross-up reads the employee's stored lines
            LineAmounts line;
            try {
                if (definition) line = NetIfAgreed(*definition, CalculateAmongAllItems(*definition, fixed));
                if (IsNet(fixed)) line = GrossUpLine(fixed.item, line);
            } catch (const Exception& error) {
                company_.LeaveOut(month_.employee, ShortCaption(fixed.item) + u": "_s + error.Message());
                continue;
            }
            Write(fixed.item, line);
        }
    }

    bool HasLeftOutFixedItems() const { return leftOut_; }

private:
    // The multiplier kinds (CARPAN) whose fixed amount is the price of one unit: first when a single line is assigned,
    // then when all fixed items are.
    static constexpr std::string_view PriceKindsOfOneLine = "ACGHIKLORSU", PriceKindsOfAllItems = "M";

    bool FollowsFromNet(const TDataSet& definition) const {
        return HasNetWage(SicilAy_) && FollowsFromWage(definition);
    }

    bool IsRestOfMonth() const { return Count(company_.queries.xqPerGenel(), u"KACAYICI") > 0; }

    // If the item's multiplier is in `priceKinds`, its fixed amount is a price per unit. Each part of the month pays
    // its own units, so the item doesn't count as paid earlier.
    bool WasPaidEarlier(const FixedItem& fixed, std::string_view priceKinds) {
        if (!fixed.wasPaid || wanted_.days) return false;
        const auto definition = DefinitionOf(SicilAy_, fixed.item);
        if (definition && FixesAmount(fixed) && priceKinds.find(MultiplierOf(*definition)) != std::string_view::npos)
            return false;
        return leftOut_ = true;
    }

    const puantaj_record& Month() {
        if (!calculated_) calculated_ = CalculateEmployeeMonth(SicilAy_, company_.queries);
        return *calculated_;
    }

    bool LacksWorkDays() {
        if (!wanted_.needsWorkDays || Month().ssk_norm_gun + Month().ssk_izin_gun > 0) return false;
        company_.LeaveOut(month_.employee, u"bu ay çalışma günü yok, bu kaleme 0 yazıldı."_s);
        return true;
    }

    // The calculation leaves out the line that pays this amount, since an earlier run may have filled it.
    double CalculateCarriedNet() const {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, company_.queries.Parameters(), {.SicilNo = month_.employee, .ExcludeCarriedGross = true});
        return Pj.NeteEklenecekSarkanTutar;
    }

    double CountDays(const TDataSet& definition) {
        // When the first part of this month has paid the days of earlier months, the rest counts only this month's
        // days.
        const bool isRest = IsRestOfMonth() && ReadEarlierParts(month_, ItemKey::OfRow(definition)).deger != 0;
        const int months = isRest ? 1 : int(wanted_.enteredNumber);
        double days = 0;
        switch (*wanted_.days) {
            case LineAssignment::PremiumDays: days = GunBazi('S', months, month_, Month()); break;
            case LineAssignment::NormalDays: days = GunBazi('N', months, month_, Month()); break;
            case LineAssignment::ActualDays: days = Month().fiili_gun; break;
            case LineAssignment::ScriptDays:
                if (Letter(definition, u"GUNHES") == 'X')
                    days = TScriptFacade::DoExecuteDegerScript(definition, month_.employee.trimmed());
                break;
        }
        const double hours = GetDailyHours(definition, company_.queries.xqPerGenel());
        // An item with a rule for its days (GUNHES) gets a number of days. It gets hours instead if its multiplier is U
        // and the employee has an hourly wage, unless the rule is a formula (X).
        if (const char ownDays = Letter(definition, u"GUNHES", 'H'); ownDays != 'H' && ownDays != ' ')
            return ownDays != 'X' && CountsDaysInHours(definition, SicilAy_) ? days * hours : days;
        const char multiplier = MultiplierOf(definition);
        return IsTimeMultiplier(multiplier) ? days * ValueOfDay(multiplier, Letter(SicilAy_, u"UCRET_NEVI"), hours)
                                            : days;
    }

    LineAmounts CalculateFromValue(const TDataSet& definition, double value, bool mayBeNet = true) const {
        return CalculateAmounts(SicilAy_, definition, {.deger = value},
                                mayBeNet && FollowsFromNet(definition) ? Wage::Net : Wage::Gross,
                                company_.queries.xqPerGenel());
    }

    // Without a fixed item the line is emptied. Only union dues are calculated all the same.
    LineAmounts CalculateWithoutFixedItem(const TDataSet& definition) const {
        return MultiplierOf(definition) == 'E' ? CalculateFromValue(definition, 0, false) : LineAmounts();
    }

    static LineAmounts MultiplyByFixedAmount(double value, const FixedItem& fixed) {
        return {value, RoundAmount(value * fixed.amount)};
    }
    // The fixed amount of an item paid by the piece is the price of one piece. A clerk who fixes a whole amount, such
    // as an alimony, without a quantity is told to fix the value instead.
    LineAmounts CalculateByPiecePrice(double value, const FixedItem& fixed) const {
        if (value == 0 && fixed.amount != 0)
            company_.LeaveOut(
                month_.employee,
                u"%1 için 0 yazıldı, çünkü miktarı girilmemiş. Miktarı yoksa 127 numaralı programda \"Tutar\" "
                "yerine \"Değer\" seçip tutarı yeniden giriniz."_s.arg(ShortCaption(fixed.item)));
        return MultiplyByFixedAmount(value, fixed);
    }
    static bool FixesAmount(const FixedItem& fixed) { return fixed.amount != 0 || fixed.item.kind == Exemption; }

    LineAmounts CalculateFromFixedItem(const TDataSet& definition, const FixedItem& fixed) {
        if (wanted_.days) return MultiplyByFixedAmount(CountDays(definition), fixed);
        if (!FixesAmount(fixed)) return fixed.value > 0 ? CalculateFromValue(definition, fixed.value) : LineAmounts();
        const char multiplier = MultiplierOf(definition);
        if (PriceKindsOfOneLine.find(multiplier) != std::string_view::npos)
            return MultiplyByFixedAmount(fixed.valueOfLine, fixed);
        return multiplier == 'M' ? CalculateByPiecePrice(fixed.value, fixed)
                                 : LineWithNewAmount(definition, fixed.valueOfLine, fixed.amount);
    }

    // When all fixed items are assigned, a fixed amount is a price only for items paid by the piece; for others it is
    // the whole amount.
    LineAmounts CalculateAmongAllItems(const TDataSet& definition, const FixedItem& fixed) {
        if (wanted_.days || !FixesAmount(fixed)) return CalculateFromFixedItem(definition, fixed);
        if (MultiplierOf(definition) != 'M') return LineWithNewAmount(definition, fixed.valueOfLine, fixed.amount);
        return CalculateByPiecePrice(fixed.valueOfLine != 0 ? fixed.valueOfLine : fixed.value, fixed);
    }

    // Whether the result is a net amount. For an agreed net wage this holds for prices per piece and for items paid by
    // the wage.
    bool IsNet(const FixedItem& fixed) const {
        if (!IsYes(SicilAy_, u"NETTENGIT") || !IsPay(fixed.item.kind)) return false;
        const auto definition = DefinitionOf(SicilAy_, fixed.item);
        return definition && (FixesAmount(fixed) ? MultiplierOf(*definition) == 'M' : FollowsFromNet(*definition));
    }

    // If the item is agreed as net, also stores its amount in NETI, from which the next gross-up starts.
    static LineAmounts NetIfAgreed(const TDataSet& definition, LineAmounts line) {
        if (IsAgreedAsNet(definition)) line.neti = line.tutar;
        return line;
    }

    LineAmounts GrossUpLine(ItemKey item, LineAmounts line) const {
        if (line.tutar == 0) return line;
        line.neti = line.tutar;
        line.tutar = GrossOfLine(SicilAy_, company_.queries.Parameters(), item, line);
        return line;
    }

    void Write(ItemKey item, const LineAmounts& line) const {
        statements_.Add(month_.employee, LineUpdate(month_, item, line));
    }

    const CompanyRun& company_;
    const LineAssignment& wanted_;
    EmployeeStatements& statements_;
    const TDataSet& SicilAy_;
    const EmployeeMonth month_;
    std::optional<puantaj_record> calculated_;
    bool leftOut_ = false;
};

}  // namespace

void AssignLines(const CompanyRun& company, const LineAssignment& assignment) {
    std::map<QString, FixedItems> fixed;
    if (!assignment.item || assignment.source == LineAssignment::Fixed)
        fixed = ReadFixedItems(company.month, assignment.item);
    std::optional<ItemLines> lines;
    if (assignment.item) lines.emplace(company.month, *assignment.item);

    EmployeeStatements statements(StatementsInBlock);
    bool leftOut = false;
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const QString number = Text(SicilAy, u"SICILNO").trimmed();
        EmployeeAssignment employee(company, assignment, statements, SicilAy);
        if (assignment.item)
            employee.AssignOneLine(*assignment.item, lines->Of(number), fixed[number]);
        else
            employee.AssignAllFixedItems(fixed[number]);
        leftOut |= employee.HasLeftOutFixedItems();
    });
    statements.Send();
    if (leftOut)
        company.run.Note(
            u"İşyeri %1: bu ay daha önce ödenen sabit kalemler, ikinci kez ödenmesin diye puantaja yazılmadı."_s.arg(
                company.month.company));
}

void AssignInstalments(const CompanyRun& company, int deduction) {
    const ItemKey item{Deduction, deduction};
    const ItemLines lines(company.month, item);
    TPuantajGiris debts;
    debts.Tip = pgtKesinti;
    debts.SiraNo = quint8(deduction);
    const auto deduct = [&](const TXQuery& row) {
        debts.SicilNo = Text(row, u"SICILNO");
        if (!lines.Of(debts.SicilNo)) return company.LeaveOut(debts.SicilNo, NotInPayrollText(item));
        debts.KesintiHesapla(company.queries, {}, {}, true);
    };
    company.run.ForEachEmployee(Sql(u"SELECT ISYERI, SICILNO FROM SICILAY WHERE %1 AND SICILNO IN (SELECT SICILNO FROM "
                                    u"BORCTAKIPPH WHERE ISYERI "
                                    "= %2 AND SIRA_NO = %3 AND BORCTUT > ALACAKTUT) ORDER BY SICILNO",
                                    company.Condition(), company.month.company, deduction),
                                deduct);
}

void AssignPensionContributions(const CompanyRun& company, int deduction, const QStringList& earlierDeductions) {
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const PensionContributions written =
            CalculateBEMContributions(company.queries.Parameters(), {.Isyeri = company.month.company,
                                                                     .SicilNo = Text(SicilAy, u"SICILNO"),
                                                                     .Yil = company.month.year,
                                                                     .Ay = company.month.month,
                                                                     .KesintiNo = deduction,
                                                                     .OncekiKesintiler = earlierDeductions});
        for (const QString& employee : written.withoutLine)
            company.LeaveOut(employee, NotInPayrollText({Deduction, deduction}));
    });
}
