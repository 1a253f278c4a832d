#include "module/tax/declaration/asg_ucr_tesvik6661_rap_form.h"

#include <cmath>

#include "framework/controls/zel_bit_button.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/company_parameters.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/incentives/minimum_wage_support.h"
#include "module/payslips/list_reports.h"
#include "module/tax/tax_report_thread.h"
#include "module/common/parameter_row.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"

#include "module/tax/declaration/asg_ucr_tesvik6661_rap_form.form.inc"

namespace {

const ProgramForm<TAsgUcrTesvik6661RapForm> registration;

const QStringList MiningTrades = {u"0510"_s, u"0520"_s};

double OneAndAHalfTimes(double miningDays) { return miningDays + std::trunc(miningDays / 2); }

void RequireParameters(const CompanyMonth& current) {
    const auto require = [&](const QString& table, const Raw& condition, const QString& period) {
        if (!HasRow(Sql(u"SELECT ISYERI FROM %1 WHERE %2", Raw(table), condition)))
            RaiseWarning(u"%1 iş yerinde %2 ait %3 parametre kaydı bulunamadı"_s.arg(current.company, period, table));
    };
    const Raw ofYear{Sql(u"ISYERI = %1 AND YIL = %2", current.company, current.year)};
    const QString year = QString::number(current.year) + u" yılına"_s;
    require(u"ozgelir"_s, ofYear, year);
    require(u"vergiiade"_s, ofYear, year);
    require(u"glob"_s, current.ConditionOfAllParts(), current.Caption() + u" dönemine"_s);
    require(u"gelir"_s, ofYear, year);
}

// A workplace's parameters and its employees' days, from which the support for a month is calculated.
struct SupportedWorkplace {
    explicit SupportedWorkplace(const CompanyMonth& month) : month(month), comparedMonth(month) {
        TXQuery SrkPrm(nullptr);
        if (!SrkPrm.RecSQL(Sql(u"SELECT * FROM SRKPARAM WHERE ISYERI = %1", month.company)))
            RaiseWarning(month.company + u" iş yerine ait srkparam parametre kaydı bulunamadı"_s);
        RequireParameters(CompanyMonth::Current(SrkPrm));
        isMining = MiningTrades.contains(Text(SrkPrm, u"SSK_MESLEK"));
        threshold = DailyBaseLimitOfSupport(SrkPrm);
        daily = DailyAmountOfSupport(SrkPrm);
        const YearMonth base{Count(SrkPrm, u"ASGARIUCRETBAZYIL"), Count(SrkPrm, u"ASGARIUCRETBAZAY")};
        if (base.year < 1 || base.month < 1) return;
        comparedMonth = SupportReferenceMonth(month, base);
        days = DaysIn(month);
        if (IsComparedWithEarlierYear()) comparedDays = DaysIn(comparedMonth);
    }

    bool IsComparedWithEarlierYear() const { return comparedMonth.year < month.year; }
    // Returns the highest daily earnings that are supported. For miners this is twice the usual limit, as on payslips
    // and in vouchers, but at least 477. Since 2024 that has been less than a day's minimum wage.
    double ThresholdOf(const SupportedDays& worked) const {
        return worked.mining > 0 ? std::max(477.0, 2 * threshold) : threshold;
    }
    std::map<QString, SupportedDays> DaysIn(YearMonth when) const {
        std::map<QString, SupportedDays> employees = SupportedDaysOf({when, month.company});
        // In workplaces that aren't mines, this column contains days of research, which count as ordinary days here.
        if (!isMining)
            for (auto& employee : employees) employee.second.mining = 0;
        return employees;
    }

    CompanyMonth month;
    YearMonth comparedMonth;
    bool isMining = false;
    double threshold = 0, daily = 0;
    std::map<QString, SupportedDays> days, comparedDays;
    bool isPremiumCounted = false;
};

QString WageKindOf(const QString& kind) {
    if (kind == u"A") return kind + u" ("_s + PayrollText(160) + u')';
    if (kind == u"G" || kind == u"S") return kind + u"( "_s + PayrollText(kind == u"G" ? 161 : 162) + u')';
    return {};
}

class TAsgUcrTesvik6661RapThread : public TTaxReportThread {
public:
    TAsgUcrTesvik6661RapThread(TRaporForm& form, YearMonth current, bool skum)
        : TTaxReportThread(form), current_(current), skum(skum) {}

private:
    void BuildReport() override {
        const QString select =
            Sql(u"SELECT * FROM SICILAYOTR WHERE ISYERI IN (SELECT ISYERI FROM SIRKET WHERE SIMDIKIYIL = %1 AND "
                "SIMDIKIAY = %2)",
                current_.year, current_.month);
        TXQuery StQuery(nullptr);
        skum ? OpenSelected(StQuery, select) : OpenByCompany(StQuery, select);
        std::map<QString, SupportedWorkplace> workplaces;
        SupportedWorkplace* last = nullptr;
        ForEachRow(StQuery, [&] {
            const QString code = Text(StQuery, u"ISYERI");
            if (!last || last->month.company != code) {
                if (last) AddPremium(*last);
                if (last && !skum) WriteSupport(*last);
                const bool beginsList = !last || !skum;
                last = &workplaces.try_emplace(code, CompanyMonth{current_.Shifted(-1), code}).first->second;
                if (beginsList) WriteHeadings(skum ? HasSelectedMiners(select) : last->isMining);
            }
            AddWorker(StQuery, *last);
        });
        if (!last) return;
        AddPremium(*last);
        WriteSupport(*last);
    }

    bool HasSelectedMiners(const QString& select) const {
        TXQuery miners(nullptr);
        OpenSelected(
            miners, select + Sql(u" AND ISYERI IN (SELECT ISYERI FROM SIRKET WHERE SSK_MESLEK IN (%1))", MiningTrades));
        return !miners.IsEmpty();
    }

    void WriteHeadings(bool showsMining) {
        showsMining_ = showsMining;
        std::vector<ReportColumn> columns{
            {u"Sicil No"_s},     {u"T.C.Kimlik No"_s}, {u"Adı Soyadı"_s},        {u"Giriş Tarihi"_s},
            {u"Çıkış Tarihi"_s}, {u"Ücret Nevi"_s},    {u"Ücreti"_s, zdstTutar}, {u"SGK Günü"_s, zdstMiktar, true}};
        if (showsCompany_) columns.insert(columns.begin(), {u"İşyeri"_s});
        if (showsMining) columns.push_back({u"Maden SGK Günü"_s, zdstMiktar, true});
        columns.insert(columns.end(),
                       {AmountColumn(u"SGK Matrahı"_s), {u"Günlük SGK Matrahı"_s, zdstTutar}, {u"Yıl/Ay"_s}});
        WriteTitles(std::move(columns));
    }

    void AddWorker(const TXQuery& worker, const SupportedWorkplace& workplace) {
        const QString number = Text(worker, u"SICILNO");
        if (const auto found = workplace.comparedDays.find(number); found != workplace.comparedDays.end()) {
            const SupportedDays& days = found->second;
            if (RoundAmount(days.base / days.all) <= workplace.ThresholdOf(days)) {
                sums_.GecmisYilGunSayisi += days.all - days.mining;
                sums_.GecmisYilMadenGunSayisi += days.mining;
                WriteWorker(worker, days, workplace.comparedMonth);
            }
        }
        if (const auto found = workplace.days.find(number); found != workplace.days.end()) {
            const SupportedDays& days = found->second;
            sums_.CariYilGunSayisi += days.all - days.mining + OneAndAHalfTimes(days.mining);
            if (!workplace.IsComparedWithEarlierYear())
                WriteWorker(worker, {days.all, 0, days.base}, workplace.comparedMonth);
        }
    }

    void WriteWorker(const TXQuery& worker, const SupportedDays& days, YearMonth month) {
        const TDateTime exit = worker.FieldByName(u"CIKISTARIHI")->AsDateTime();
        Values values{Text(worker, u"SICILNO"),
                      Text(worker, u"TCKIMLIK"),
                      NameOf(worker),
                      Variant::Date(worker.FieldByName(u"GIRISTARIHI")->AsDateTime()),
                      exit == EncodeDate(2078, 12, 31) ? Variant() : Variant::Date(exit),
                      WageKindOf(Text(worker, u"UCRETTURU")),
                      Amount(worker, u"UCRETI"),
                      days.all - days.mining};
        if (showsCompany_) values.insert(values.begin(), Text(worker, u"ISYERI"));
        if (showsMining_) values.push_back(days.mining);
        values.insert(values.end(), {days.base, RoundAmount(days.base / days.all),
                                     u"%1/%2"_s.arg(month.year).arg(month.month, 2, 10, QChar(u'0'))});
        AddRow(std::move(values));
    }

    // A single list of several workplaces may be sorted by name. It then comes back to a workplace many times, but its
    // premium may only be added once.
    void AddPremium(SupportedWorkplace& workplace) {
        if (sums_.GecmisYilGunSayisi + sums_.GecmisYilMadenGunSayisi + sums_.CariYilGunSayisi <= 0) return;
        if (!std::exchange(workplace.isPremiumCounted, true))
            sums_.IsverenOdenecekSSK += EmployerPremiumPayable(workplace.month);
    }

    void WriteSupport(const SupportedWorkplace& workplace) {
        const Sums sums = std::exchange(sums_, {});
        const double miningDays = OneAndAHalfTimes(sums.GecmisYilMadenGunSayisi);
        const double comparedDays = sums.GecmisYilGunSayisi + miningDays;
        const double DestekGunSayisi = workplace.IsComparedWithEarlierYear()
                                           ? std::min(comparedDays, sums.CariYilGunSayisi)
                                           : sums.CariYilGunSayisi;
        const double premium = RoundAmount(sums.IsverenOdenecekSSK);
        const double DestekTutari = std::min(RoundAmount(DestekGunSayisi * workplace.daily), premium);

        AddTotals(1, {});
        if (workplace.IsComparedWithEarlierYear()) {
            WriteFigure(workplace.comparedMonth, u"Top.SGK Günü"_s, comparedDays, zdstMiktar);
            if (miningDays > 0) WriteFigure(workplace.comparedMonth, u"Top.Maden SGK Günü"_s, miningDays, zdstMiktar);
        }
        WriteFigure(workplace.month, u"Top.SGK Günü"_s, sums.CariYilGunSayisi, zdstMiktar);
        WriteFigure(workplace.month, u"Desteğe Esas Gün"_s, DestekGunSayisi, zdstMiktar);
        WriteFigure(workplace.month, u"Destek Tutarı"_s, DestekTutari, zdstTutar);
        if (DestekTutari == premium) WriteFigure(workplace.month, u"Ödenen İşveren Primi"_s, premium, zdstTutar);
        Skip(1);
    }

    void WriteFigure(YearMonth month, const QString& what, double figure, TZDSType kind) {
        RunLater([=, this] { RapFrm->Write({.value = figure, .col = 2, .kind = kind}, SatirNo); });
        WriteSummary({u"%1/%2 Yılı "_s.arg(month.year).arg(month.month) + what});
    }

    struct Sums {
        double GecmisYilGunSayisi = 0, GecmisYilMadenGunSayisi = 0, CariYilGunSayisi = 0, IsverenOdenecekSSK = 0;
    };

    const YearMonth current_;
    const bool skum;
    const bool showsCompany_ = PayrollSession().MerkezMi;
    bool showsMining_ = false;
    Sums sums_;
};

}  // namespace

void TAsgUcrTesvik6661RapForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    GirCikKisitAt = false;
    needsSameMonth = true;
}

void TAsgUcrTesvik6661RapForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    RunReport<TAsgUcrTesvik6661RapThread>(CompanyMonth::Current(), sirkum->Checked());
}

#include "moc_asg_ucr_tesvik6661_rap_form.cpp"
