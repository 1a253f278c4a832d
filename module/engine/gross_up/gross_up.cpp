/*
 * Finds the gross for pay that was agreed as net, by calculating the employee's month in memory
 * again and again. GrossUp holds the inputs of one month, and each amount it finds is put back
 * into them, so the next search counts it as pay. That makes the order matter: first the wage,
 * then the other net lines, then the line for carried earnings. The SQL is collected on the way
 * and run at the end. A single line can also be grossed up alone; its result goes to the caller's
 * row and not to the database.
 */
#include "module/engine/gross_up/gross_up.h"

#include <algorithm>

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/common/months.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/line_amounts.h"

namespace {

// A line without a value gets nothing from the wage. Its amount was typed by a clerk and is paid on top of the wage.
bool IsTypedNet(const Brut2NetTraR& line) { return line.PNeti > 0 && line.deger == 0 && line.ssk_gun == 'H'; }
bool IsTypedAmount(const Brut2NetTraR& line) { return line.tutar != 0 && line.deger == 0; }
// A net line without a value is still a wage line when its ssk_gun isn't 'H', so GrossUpOtherLines
// skips it.
bool IsWageLine(const Brut2NetTraR& line) {
    return IsPay(line.tip) && IsTimeMultiplier(line.carpan) && !IsTypedNet(line);
}

// One employee-month whose net-agreed lines are grossed up in memory and then stored.
class GrossUp {
public:
    GrossUp(const TDataSet& SicilAy, const PayrollParameters& P) : SicilAy(SicilAy), P(P) {}

    bool Load() { return LoadBrut2NetInputs(inputs_, *P.Sirket, {.SicilNo = Text(SicilAy, u"SICILNO")}); }
    // Works on a copy, so the caller's inputs don't receive the amounts found here.
    void UseInputs(const Brut2NetInputs& inputs) { inputs_ = inputs; }

    // Leaves lines of provisions out of the gross-up. Their net is that of the payment they provide for, and their
    // amount must stay equal to the one that is deducted again.
    void IgnoreNetsOfProvisions() {
        const auto isNetItem = [](const Brut2NetTraR& line) { return line.PNeti > 0 && !IsWageLine(line); };
        // Saves the query when no line outside the wage has a net that could be ignored.
        if (!IsVersionAtLeast5010() || std::ranges::none_of(inputs_.lines, isNetItem)) return;
        for (const TXQuery& provision :
             Rows(Sql(u"SELECT PROVIZYONTIP, PROVIZYONSIRANO FROM TBLPERPROVIZYON WHERE ISYERI = %1 AND HESAPKODU = %2 "
                      "AND BRUTNET = 1",
                      Text(*P.Sirket, u"ISYERI"), Text(SicilAy, u"HESAPKODU"))))
            if (Brut2NetTraR* line = Find(Count(provision, u"PROVIZYONTIP"), Count(provision, u"PROVIZYONSIRANO")))
                line->PNeti = 0;
    }

    // Sets lines that are agreed as net to 0 until their gross is found. Wage lines keep their amounts.
    void ClearNetLines() {
        // Otherwise the amounts of an earlier run would count as pay while the lines before them
        // are grossed up, and a second run could give other results than the first.
        for (Brut2NetTraR& line : inputs_.lines)
            if (IsPay(line.tip) && line.PNeti > 0 && !IsWageLine(line)) line.tutar = 0;
    }

    Brut2NetTraR* Find(int tip, int sira_no) { return Find(inputs_, tip, sira_no); }

    // The gross is the amount that lifts the month's net by `net`: if the month pays 5000 without
    // the line and 300 is agreed, the search aims at 5300. It changes only a copy of the inputs,
    // so the caller has to store the result. The line must exist in inputs_, since the pointer
    // from Find is used unchecked.
    double GrossOfLine(const Brut2NetTraR& agreed, double net, bool keepPetition) const {
        if (agreed.tip == Allowance && agreed.OzelSigortaBrutu && !agreed.gv) return net;
        Brut2NetInputs month = inputs_;
        Brut2NetTraR& line = *Find(month, agreed.tip, agreed.sira_no);
        ClearPetitionWhenAbolished(month.mas, *P.Glob, keepPetition);
        if (!line.NetSarkanBrutu)
            month.mas.DoNotUseSarkanValues = TK5510M80::DoGetParamSarkanTutarlarNeteEklenmesin(*P.KodPrm);

        // For the comparison the line must add nothing, so its value is cleared too. The value is
        // put back before the search, which runs with the line's real value.
        line.tutar = line.PNeti = 0;
        const double deger = std::exchange(line.deger, 0);
        const double without = NetWithAllowance(month);
        line.deger = deger;
        // The net agreed for a benefit in kind is its value after deductions, as for a payment in cash.
        line.nakdi = true;
        Net2BrutRates rates;
        const SearchedAmount searched{.tip = line.tip, .sira_no = line.sira_no};
        return SearchLineAmountForNet(SicilAy, P, month, searched, net, without + net, rates).amount;
    }

    void GrossUpWage(const GrossUpOptions& options) {
        if (!IsNetWage()) return;
        const EarlierParts earlier = ReadEarlierParts();
        const auto countsNoDays = [](const Brut2NetTraR& line) { return line.ssk_gun == 'H'; };

        Brut2NetInputs wage = InputsOfWageLines();
        WageSpread spread;
        double kept = 0;
        // If a wage line with a value has no premium days, the wage is spread over such lines
        // only. The others keep their amounts, which are summed in `kept` and taken off the
        // starting gross. SpreadOverAllLines turns this off.
        spread.OnlyLinesWithoutDays =
            !options.SpreadOverAllLines && std::ranges::any_of(wage.lines, [&](const Brut2NetTraR& line) {
                return countsNoDays(line) && line.deger != 0;
            });
        double net = 0;
        for (const Brut2NetTraR& line : wage.lines) {
            if (line.deger == 0) continue;
            net += NetOfWageLine(line);
            if (countsNoDays(line) || !spread.OnlyLinesWithoutDays)
                spread.TotalHours += WorkingHours(wage.mas, line);
            else
                kept += line.tutar;
        }
        // Without hours there is nothing to spread the wage by, and the lines stay as they are.
        if (spread.TotalHours == 0) return;
        net = RoundDecimal(net, 3);

        // Tax and premiums depend on the whole month, so the net of earlier parts is added to the
        // target and their gross is taken off the result. With 3000 net and 4200 gross paid
        // earlier, a net of 8000 is solved as 11000; if that needs 15500 gross, the search starts
        // at 11300, less `kept`.
        Net2BrutResult whole =
            CalculateNet2Brut(SicilAy, P, {.Net = net + earlier.net, .KeepCarriedSwitch = true, .Inputs = &wage});
        SearchLineAmountForNet(SicilAy, P, wage, {.SpreadOfWage = spread}, whole.Brut - earlier.gross - kept, net,
                               whole.Rates);
        // The amounts are read from `wage`, not from the search's return value. They go back into
        // inputs_ so that the lines grossed up later come on top of the wage. Find can't fail
        // here, as these lines were copied from inputs_.
        for (const Brut2NetTraR& line : wage.lines) {
            Find(line.tip, line.sira_no)->tutar = line.tutar;
            wageLines_.push_back(line);
        }
    }

    void GrossUpOtherLines() {
        for (Brut2NetTraR& line : inputs_.lines) {
            if (!IsPay(line.tip) || line.PNeti <= 0 || line.NetSarkanBrutu || IsWageLine(line)) continue;
            // Assigning to the line changes inputs_, so the next line is calculated on top of this
            // one. Changing the order of the lines can therefore change their amounts.
            line.tutar = GrossOfLine(line, line.PNeti, false);
            AddLineUpdate(line, Sql(u"TUTAR=%1", line.tutar));
        }
    }

    void GrossUpCarriedNet() {
        const auto found = std::ranges::find_if(inputs_.lines, &Brut2NetTraR::NetSarkanBrutu);
        if (found == inputs_.lines.end()) return;
        // The old amount must be gone before the month is calculated, or it would be part of the
        // pay from which the lost net is determined.
        found->tutar = found->PNeti = 0;
        Brut2NetInputs month = inputs_;
        month.mas.DoNotUseSarkanValues = false;
        found->PNeti = Calculate(month).NeteEklenecekSarkanTutar;
        if (found->PNeti > 0)
            found->tutar = GrossOfLine(*found, found->PNeti, false);
        else
            found->PNeti = 0;
        // Also written when nothing was lost, so that zeros replace the result of an earlier run.
        AddLineUpdate(*found, Sql(u"TUTAR=%1 ,NETI=%2", found->tutar, found->PNeti));
    }

    void Store(const GrossUpOptions& options) {
        double value = 0;
        double amount = 0;
        const Brut2NetMasR& Mas = inputs_.mas;
        for (const Brut2NetTraR& line : wageLines_) {
            const double net = options.WriteWageNets && line.deger != 0 ? NetOfWageLine(line) : 0;
            // A line with neither value nor amount gets NETI = 0, which removes an old net. In the
            // other cases a net of 0 leaves the column untouched.
            const bool isEmptied = options.WriteWageNets && line.deger == 0 && line.tutar == 0;
            AddLineUpdate(line, Sql(u"DEGER=%1, TUTAR=%2", line.deger, line.tutar) +
                                    (net == 0 && !isEmptied ? QString() : Sql(u", NETI = %1", net)));
            // Lines without premium days are updated too, but they don't count towards the wage
            // stored in SICILAY.
            if (line.ssk_gun == 'H') continue;
            amount += line.tutar;
            // The sum is kept in days, because WageFromLines compares it with CalismaGunu. Lines
            // paid by the hour are converted first.
            value += WageMultiplier(line.carpan, Mas.ucret_nevi) == 'S' ? DailyToHourlyAmount(line.deger, Mas.GS)
                                                                        : line.deger;
        }
        // An amount of 0 would overwrite the employee's wage with 0, so the wage is then left
        // alone.
        if (IsNetWage() && amount != 0 && (options.StoreWage || GetSetting_TUMKYKBRUTUCRETGUNCELLE()))
            changes_.append(Sql(u"UPDATE SICILAY SET UCRETI=%1", WageFromLines(amount, value)) + WhereEmployeeMonth());
        WriteChanges();
    }

    void WriteChanges() {
        if (changes_.isEmpty()) return;
        TXQuery query(nullptr);
        ConnTransaction transaction;
        // If a statement throws, the commit isn't reached.
        for (const QString& sql : changes_) query.Execute(sql);
        transaction.Commit();
    }

private:
    struct EarlierParts {
        double net = 0;
        double gross = 0;
    };

    // Takes the inputs as a parameter because GrossOfLine needs the line of its own copy. The
    // pointer is valid only until lines are added to or removed from these inputs.
    static Brut2NetTraR* Find(Brut2NetInputs& inputs, int tip, int sira_no) {
        const auto line = std::ranges::find_if(
            inputs.lines, [=](const Brut2NetTraR& each) { return each.tip == tip && each.sira_no == sira_no; });
        return line == inputs.lines.end() ? nullptr : &*line;
    }

    // The agreed wage is solved as if the employee earned nothing else. Amounts typed without a
    // value and lines with gv_muaf would otherwise pay part of that net and lower the gross wage.
    Brut2NetInputs InputsOfWageLines() const {
        Brut2NetInputs wage = inputs_;
        std::erase_if(wage.lines, [](const Brut2NetTraR& line) {
            return !IsWageLine(line) || IsTypedAmount(line) || line.gv_muaf > 0;
        });
        ClearPetitionWhenAbolished(wage.mas, *P.Glob, false);
        wage.mas.DoNotUseSarkanValues = TK5510M80::DoGetParamSarkanTutarlarNeteEklenmesin(*P.KodPrm);
        return wage;
    }

    bool IsNetWage() const { return IsYes(SicilAy, u"NETTENGIT") && Amount(SicilAy, u"NETI") > 0; }

    puantaj_record Calculate(Brut2NetInputs& month) const {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, P, {.SicilNo = Text(SicilAy, u"SICILNO"), .Inputs = &month});
        return Pj;
    }

    double NetWithAllowance(Brut2NetInputs& month) const {
        const puantaj_record Pj = Calculate(month);
        return Pj.istihkak + AllowanceOnTopOfNet(SicilAy, Pj, P, month.mas);
    }

    // Reads what earlier parts of the month have paid.
    EarlierParts ReadEarlierParts() const {
        TXQuery sums(nullptr);
        if (!sums.RecSQL(TXQuery::SQLWithNoLock(Sql(u"SELECT SUM(tistihkak), SUM(tbrut) FROM PUAN WHERE ISYERI = %1 "
                                                    "AND YIL = %2 AND AY = %3 AND AYICI <> 0 AND SICILNO = %4",
                                                    Text(*P.Sirket, u"ISYERI"), Count(*P.Sirket, u"SIMDIKIYIL"),
                                                    Count(*P.Sirket, u"SIMDIKIAY"), Text(SicilAy, u"SICILNO")))))
            return {};
        return {sums.Field(0)->AsFloat(), sums.Field(1)->AsFloat()};
    }

    // The agreed wage is converted to the unit of the line and multiplied by its quantity. If a
    // net wage of 9000 a month comes to 300 a day, a 'G' line with deger 20 and carpan1 1 is worth
    // 6000. A multiplier other than 'A', 'G' or 'S' is worth 0.
    double NetOfWageLine(const Brut2NetTraR& line) const {
        const Brut2NetMasR& Mas = inputs_.mas;
        const double days = WorkingDays(Mas, line);
        const double units = line.deger * line.carpan1;
        switch (WageMultiplier(line.carpan, Mas.ucret_nevi)) {
            case 'A': return WageToMonthly(Mas.ucret_nevi, Mas.Neti, days, Mas.GS) * units;
            case 'G': return WageToDaily(Mas.ucret_nevi, Mas.Neti, days, Mas.GS) * units;
            case 'S': return WageToHourly(Mas.ucret_nevi, Mas.Neti, days, Mas.GS) * units;
            default: return 0;
        }
    }

    // Converts the sum of the wage lines to the employee's gross wage for a month, a day or an hour.
    double WageFromLines(double amount, double days) const {
        const Brut2NetMasR& Mas = inputs_.mas;
        // Guards the divisions below; without days the amount itself is taken as the wage.
        if (days <= 0) return amount;
        if (days < Mas.CalismaGunu) return WageOfWholeMonth(Mas.CalismaGunu / days);
        // From here on the lines cover at least a whole month. With 12400 for 31 days and a
        // CalismaGunu of 30, a daily wage is 400 and a monthly one 12000.
        switch (Mas.ucret_nevi) {
            case 'S': return RoundAmount(amount / HourlyToDailyAmount(days, Mas.GS));
            case 'G': return RoundAmount(amount / days);
            default: return RoundAmount(amount / days * Mas.CalismaGunu);
        }
    }

    // Finds the gross wage of a whole month. In a part of a month, the tax exemptions weigh more and the gross is lower
    // than its share, so it can't simply be scaled up.
    double WageOfWholeMonth(double ofPart) const {
        Brut2NetInputs month = InputsOfWageLines();
        // Fills the month up in proportion: with 10 of 30 days, `ofPart` is 3 and a line of 10
        // becomes 30. The full agreed net is then solved for these lines.
        for (Brut2NetTraR& line : month.lines) line.deger *= ofPart;
        return CalculateNet2Brut(SicilAy, P, {.Net = Amount(SicilAy, u"NETI"), .PerWageUnit = true, .Inputs = &month})
            .Brut;
    }

    QString WhereEmployeeMonth() const {
        return Sql(u" WHERE %1", CompanyMonth::Current(*P.Sirket).Employee(Text(SicilAy, u"SICILNO")).Condition());
    }

    // Only queues the statement; WriteChanges runs it. The condition names employee, month and
    // line, so one line is addressed.
    void AddLineUpdate(const Brut2NetTraR& line, const QString& values) {
        changes_.append(Sql(u"UPDATE PUANTAJ SET %1%2 AND %3", Raw(values), Raw(WhereEmployeeMonth()),
                            ItemKey{line.tip, line.sira_no}.Condition()));
    }

    // Both are references, so the caller's objects must live as long as this one.
    const TDataSet& SicilAy;
    const PayrollParameters& P;
    Brut2NetInputs inputs_;
    // Copies of the wage lines as the search left them. Store writes these and derives the
    // employee's wage from them.
    std::vector<Brut2NetTraR> wageLines_;
    QStringList changes_;
};

}  // namespace

void GrossUpKYKLine(TDataSet& Puantaj, const TDataSet& SicilAy, const PayrollParameters& P, bool KeepPetition) {
    const double agreed = Amount(Puantaj, u"NETI");
    const double net = agreed != 0 ? agreed : Amount(Puantaj, u"TUTAR");
    // This stays the result when the net rounds to 0 or the inputs can't be loaded.
    double gross = net;
    GrossUp month(SicilAy, P);
    if (RoundAmount(net) != 0 && month.Load()) {
        const int tip = Count(Puantaj, u"TIP");
        const int number = Count(Puantaj, u"SIRA_NO");
        Brut2NetTraR* line = month.Find(tip, number);
        // Going on would store the net as if it were the gross, so the caller gets an error and
        // TUTAR stays unchanged.
        if (!line)
            throw EListError(
                u"%1/%2 numaralı kalem brüte çevrilemedi, çünkü personelin bu ayki puantajında yok."_s.arg(tip).arg(
                    number));
        // The row may have been edited and not posted yet, so its value replaces the loaded one.
        line->deger = Amount(Puantaj, u"DEGER");
        gross = month.GrossOfLine(*line, net, KeepPetition);
    }
    Puantaj.FieldByName(u"TUTAR")->SetAsFloat(RoundAmount(gross));
}

void GrossUpAllKYKLines(const TDataSet& SicilAy, const PayrollParameters& P, const GrossUpOptions& Options) {
    GrossUp month(SicilAy, P);
    // Inputs from the caller are used as they are: nets of provisions aren't ignored, and old
    // amounts of net lines aren't cleared.
    if (Options.Inputs) {
        month.UseInputs(*Options.Inputs);
    } else {
        if (!month.Load()) return;
        month.IgnoreNetsOfProvisions();
        month.ClearNetLines();
    }
    month.GrossUpWage(Options);
    month.GrossUpOtherLines();
    month.GrossUpCarriedNet();
    month.Store(Options);
}

void GrossUpNetSarkanLines(const TDataSet& SicilAy, const PayrollParameters& P) {
    GrossUp month(SicilAy, P);
    if (!month.Load()) return;
    // The other lines count with their loaded amounts, so they should have been grossed up and
    // stored before.
    month.GrossUpCarriedNet();
    month.WriteChanges();
}
