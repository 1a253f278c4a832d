// Measures how long a typical formula takes: on a new control each time, on the same control, and as C++ code.

#include <benchmark/benchmark.h>

#include "platform/script/script_control.h"

namespace {

// With the data below, the 31 days are capped at 30 and the rate is 0.075, because the price is
// 15000. The lines of kind 1 add up to 14040.5, so the result is 14040.5 * 0.075 + 15000 / 30 * 30
// = 16053.0375, rounded to 16053.04.
const QString formula =
    uR"(RESULT = 0
' Indirim: gün başına, tutara göre artan
gun = GunSayisi
If gun > 30 Then gun = 30
oran = 0.05
If Fiyat > 10000 And gun >= 15 Then
  oran = 0.075
ElseIf Fiyat > 20000 Then
  oran = 0.1
End If
toplam = 0
For i = 0 To SatirSayisi - 1
  If Satir(i).Tip = 1 Then toplam = toplam + Satir(i).Tutar
Next
RESULT = Round(toplam * oran + Fiyat / 30 * gun, 2))"_s;

struct Line {
    int kind;
    double amount;
};
const std::vector<Line> lines = {{1, 12500}, {2, 750.25}, {1, 340.5}, {3, 99.9}, {1, 1200}};

// A name's position plus 1 is the member number in Order::Invoke, so keep this order, the 6 in
// FindMember and the cases of the switch in step.
constexpr const char16_t* names[] = {u"GunSayisi", u"Fiyat", u"SatirSayisi", u"Satir", u"Tip", u"Tutar"};

// One class plays two roles. Without a line it is the order, which answers members 1 to 4; member
// 4 makes another one for a single line, which answers 5 and 6. line_ is null in the order itself,
// so those two may be read only from a line.
class Order final : public AutomationObject {
public:
    explicit Order(const Line* line = nullptr) : line_(line) {}
    QString TypeName() const override { return u"Order"_s; }
    int FindMember(QStringView name) const override {
        for (int i = 0; i < 6; ++i)
            if (SameName(names[i], name)) return i + 1;
        return NoMember;
    }
    // The address is the same for each Order, as are the names and numbers of its members.
    const void* MemberTableKey() const override { return &names; }
    Variant Invoke(int member, Access, std::span<Variant> arguments) override {
        switch (member) {
            case 1: return 31.0;
            case 2: return 15000.0;
            case 3: return int(lines.size());
            case 4:
                // The pointer stays valid because `lines` lives as long as the program. The index
                // is not checked, so the script must stay within 0 to 4. Each call makes a new
                // object: one run of the formula makes 5 for the kinds and 3 for the amounts.
                return std::shared_ptr<AutomationObject>(std::make_shared<Order>(&lines[size_t(arguments[0].ToInt())]));
            case 5: return line_->kind;
            default: return line_->amount;
        }
    }

private:
    const Line* line_;
};

void RunFormulaOnNewControl(benchmark::State& state) {
    const auto order = std::make_shared<Order>();
    for (auto _ : state) {
        // The control is made inside the loop, so its construction, setup and destruction count in
        // the measured time.
        TScriptControl control;
        control.AddObject(u"Order"_s, order, true);
        control.ExecuteStatement(formula);
        benchmark::DoNotOptimize(control.Eval(u"RESULT"_s).ToDouble());
    }
}
BENCHMARK(RunFormulaOnNewControl);

void RunFormulaOnSameControl(benchmark::State& state) {
    // The setup stands before the loop, so only running the formula and reading its result are
    // measured.
    TScriptControl control;
    control.AddObject(u"Order"_s, std::make_shared<Order>(), true);
    for (auto _ : state) {
        control.ExecuteStatement(formula);
        benchmark::DoNotOptimize(control.Eval(u"RESULT"_s).ToDouble());
    }
}
BENCHMARK(RunFormulaOnSameControl);

void CompileFormulaEachTime(benchmark::State& state) {
    const auto order = std::make_shared<Order>();
    int run = 0;
    for (auto _ : state) {
        TScriptControl control;
        control.AddObject(u"Order"_s, order, true);
        // The apostrophe starts a script comment. Its running number makes each text different
        // without changing the calculation, so work kept for an earlier text cannot be used again.
        control.ExecuteStatement(formula + u" '"_s + QString::number(++run));
    }
}
BENCHMARK(CompileFormulaEachTime);

void CalculateSameInCpp(benchmark::State& state) {
    double days = 31;
    double price = 15000;
    for (auto _ : state) {
        // Makes the compiler assume that the value may have changed; otherwise it could work out
        // the result once, in advance.
        benchmark::DoNotOptimize(days);
        benchmark::DoNotOptimize(price);
        const double counted = std::min(days, 30.0);
        const double rate = price > 10000 && counted >= 15 ? 0.075 : price > 20000 ? 0.1 : 0.05;
        double total = 0;
        for (const Line& line : lines)
            if (line.kind == 1) total += line.amount;
        benchmark::DoNotOptimize(std::nearbyint((total * rate + price / 30 * counted) * 100) / 100);
    }
}
BENCHMARK(CalculateSameInCpp);

void LoopThousandTimes(benchmark::State& state) {
    TScriptControl control;
    // The sum ends at 1.5 * 500500 = 750750.
    for (auto _ : state) control.ExecuteStatement(u"s = 0 : For i = 1 To 1000 : s = s + i * 1.5 : Next"_s);
}
BENCHMARK(LoopThousandTimes);

void CallFunctionThousandTimes(benchmark::State& state) {
    TScriptControl control;
    // The function is added before the loop, so the measured part only calls it. The sum ends at
    // 500500.
    control.AddCode(u"Function Add(a, b) : Add = a + b : End Function"_s);
    for (auto _ : state) control.ExecuteStatement(u"s = 0 : For i = 1 To 1000 : s = Add(s, i) : Next"_s);
}
BENCHMARK(CallFunctionThousandTimes);

}  // namespace

BENCHMARK_MAIN();
