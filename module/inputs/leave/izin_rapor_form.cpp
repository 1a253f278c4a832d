/*
 * Reports the leave balance of the selected employees and its worth in money. RaporBtn1Click
 * checks the carry date, packs the window's choices and the company's settings into
 * LeaveReportOptions and starts TIzinThread with them. There, BuildReport runs one select for all
 * employees, turns its rows into report values through RowOf and ends with the totals. Length of
 * service and daily wage need further settings, which ReadSetting caches. The rest presets the
 * dates and controls the move between the pages.
 */
#include "module/inputs/leave/izin_rapor_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/reports/list_report_thread.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_text.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/severance/kidem_hesap.h"
#include "module/inputs/input_windows.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "module/records/leave_entries.h"
#include "module/shell/refusal.h"
#include "platform/controls/field_note.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/inputs/leave/izin_rapor_form.form.inc"

namespace {

const ProgramForm<TIzinRapForm> registration;

const QString InvalidCarryDateText = u"Geçerli bir devir tarihi giriniz."_s;

struct LeaveReportOptions {
    // RaporBtn1Click fills this struct by position, so a swap of these two dates would still
    // compile. FBazTar only ends the length of service; the leave sums depend on carryDate and the
    // company's current month.
    TDateTime carryDate = 0, FBazTar = 0;
    bool SifirDok = false;  // also lists employees who have no leave left
    YearMonth month;
    QString serviceDateColumn;  // the card's column with the date on which service begins
    double companyDailyHours = 0;
};

// Selects `value` from the employee's leave entries that meet the condition. For use in a statement over SICIL.
Raw LeaveEntriesSql(QStringView value, const QString& condition) {
    // The alias Z is fixed here, so conditions must name their columns with it. `value` has to be
    // an aggregate such as SUM, because an employee can have many entries and the subselect may
    // return only one value.
    return {Sql(u"(SELECT %1 FROM SICIZIN Z WHERE Z.ISYERI = SICIL.ISYERI AND Z.SICILNO = SICIL.SICILNO AND %2)",
                Raw(value.toString()), Raw(condition))};
}

class TIzinThread : public TListReportThread {
public:
    TIzinThread(TRaporForm& form, LeaveReportOptions options) : TListReportThread(form), options_(std::move(options)) {}

private:
    QString Select() const {
        const Raw dbo{GetDboPrefix()};
        const SqlDate carryDate{options_.carryDate};
        const QString untilNow = Sql(u"Z.BASTAR < %1TARIH_BUL(SIRKET.SIMDIKIYIL, SIRKET.SIMDIKIAY + 1, 1)", dbo);
        const Raw afterExit = LeaveAfterExitCondition(u"Z");
        // Entries with reason D count as carried over whatever their date. Leave after an exit is
        // kept out of the carried and remaining sums; if it begins after the carry date, it goes
        // into KULLANILAN instead. COALESCE is needed there because SUM over no entries gives
        // NULL, which would make the whole figure NULL.
        return Sql(
            u"SELECT SICILAYOTR.*, SICIL.%1 BAZGIRIS, %2 DEVIRBAKIYEIZIN, %3ZSF_HKIZIN(SICIL.SICILNO, SICIL.ISYERI, "
            "'H', %4) HAKEDILEN, %3ZSF_HKIZIN(SICIL.SICILNO, SICIL.ISYERI, 'K', %4) + COALESCE(%5, 0) KULLANILAN, %6 "
            "BAKIYEIZIN, %7 ILKHAKEDISTAR FROM SICILAYOTR, SICIL, SIRKET WHERE SICIL.ISYERI = SICILAYOTR.ISYERI AND "
            "SICIL.SICILNO = SICILAYOTR.SICILNO AND SIRKET.ISYERI = SICIL.ISYERI",
            Raw(options_.serviceDateColumn),
            LeaveEntriesSql(
                u"SUM(Z.ISGUNU)",
                Sql(u"Z.NEDENKODU <> 'E' AND (Z.NEDENKODU = 'D' OR Z.BASTAR <= %1) AND NOT %2", carryDate, afterExit)),
            dbo, carryDate, LeaveEntriesSql(u"SUM(Z.ISGUNU)", Sql(u"Z.BASTAR > %1 AND %2", carryDate, afterExit)),
            LeaveEntriesSql(u"SUM(Z.ISGUNU)", Sql(u"Z.NEDENKODU <> 'E' AND %1 AND NOT %2", Raw(untilNow), afterExit)),
            LeaveEntriesSql(u"MIN(Z.BASTAR)", u"Z.NEDENKODU = 'H' AND "_s + untilNow));
    }

    void FinishReport() override {
        constexpr int namingColumns = 4;
        FinishWideList(*RapFrm, 1, namingColumns);
    }

    void BuildReport() override {
        const auto text = [](int number) { return ReportColumn{PayrollText(number)}; };
        // The title has to name the same date that Select returns as BAZGIRIS.
        const int serviceTitle = options_.serviceDateColumn == u"GIRISTAR"     ? 593
                                 : options_.serviceDateColumn == u"TERFITARIH" ? 1496
                                                                               : 271;
        TXQuery STQuery(nullptr);
        OpenSelected(STQuery, Select());
        // Fourteen columns, in the order of RowOf's values: six from ValuesOf and eight added
        // after them. Change both together.
        WriteHeader({text(579),
                     text(1147),
                     text(581),
                     text(582),
                     {u"TC Kimlik No"_s},
                     {text(591).caption, zdstTutar},
                     text(serviceTitle),
                     {u"İlk Hakediş Tarihi"_s},
                     {u"Çalışma Süresi"_s},
                     text(1569),
                     text(1567),
                     text(1568),
                     {u"Kalan İzin"_s, zdstMiktar, true},
                     AmountColumn(u"İzin Parası"_s)});
        ForEachRow(STQuery, [&] {
            // Only a balance of exactly zero is skipped, so overdrawn leave, say -2 days, is
            // listed even without SifirDok.
            if (options_.SifirDok || Amount(STQuery, u"BAKIYEIZIN") != 0) WriteRow(RowOf(STQuery));
        });
        WriteTotals(u"TOPLAM"_s);
    }

    Values RowOf(const TXQuery& row) {
        const auto date = [&](QStringView column) { return Variant::Date(row.FieldByName(column)->AsDateTime()); };
        const auto days = [&](QStringView column) { return FloatToText(Amount(row, column)); };
        const double left = Amount(row, u"BAKIYEIZIN");
        Values values = ValuesOf(row, {u"ISYERI", u"SICILNO", u"ADI", u"SOYADI", u"TCKIMLIK", u"UCRETI"});
        // For example, 12.5 days left at a daily wage of 400 are worth 5000. A negative balance
        // gives a negative amount.
        values.insert(values.end(),
                      {date(u"BAZGIRIS"), date(u"ILKHAKEDISTAR"), ServiceText(row), days(u"DEVIRBAKIYEIZIN"),
                       days(u"HAKEDILEN"), days(u"KULLANILAN"), left, RoundAmount(left * DailyWage(row))});
        return values;
    }

    // The length of service; empty if the card lacks the date on which it begins.
    QString ServiceText(const TXQuery& row) {
        const TDateTime from = row.FieldByName(u"BAZGIRIS")->AsDateTime();
        if (!IsDateSet(from)) return {};
        const int YilKacGun =
            int(ReadSetting(Sql(u"SELECT YILKACGUN FROM KIDEMPAR WHERE ISYERI = %1", Text(row, u"ISYERI"))));
        TCalismaGunuBilesenleri service;
        // A start after FBazTar counts as 0 days instead of a negative number. From 1 March to 31
        // March makes 30 days, and a year length below 1 is replaced by 365.
        service.GunSayisiniBilesenlerineAyir(std::max(int(std::round(options_.FBazTar - from)), 0),
                                             YilKacGun < 1 ? 365 : YilKacGun);
        return u"%1 Yıl %2 Ay %3 Gün"_s.arg(service.Yil).arg(service.Ay).arg(service.Gun);
    }

    double DailyWage(const TXQuery& row) {
        // Month and wage code are looked up for the row's own company. If no positive CALISMAGUNU
        // is found, the wage is converted with 30 days.
        const CompanyMonth month{options_.month, Text(row, u"ISYERI")};
        const double CalismaGunu =
            ReadSetting(Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE %1", month.ConditionOfAllParts()));
        const double codeHours = ReadSetting(Sql(u"SELECT GUNLUK_SAAT FROM HESAP WHERE %1 AND HESAPKODU = %2",
                                                 month.Condition(), Text(row, u"HESAPKODU")));
        return ToDailyWage(Text(row, u"UCRETTURU"), Amount(row, u"UCRETI"),
                           GetDailyHours(codeHours, options_.companyDailyHours), CalismaGunu > 0 ? CalismaGunu : 30);
    }

    // Reads a value of a company or a wage code only once for all employees.
    double ReadSetting(const QString& select) {
        // The whole statement is the key, so the company, month and wage code in it keep the
        // values apart. A value of 0 is remembered too and not read again.
        if (!settings_.contains(select)) settings_[select] = ReadNumber(select);
        return settings_[select];
    }

    const LeaveReportOptions options_;
    QHash<QString, double> settings_;
};

}  // namespace

void TIzinRapForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    // If the current month is May 2024, this presets 31 December 2023.
    PresetDate(*medDevirTarih, EncodeDate(CompanyMonth::Current().year - 1, 12, 31));
    PresetDate(*BazTar, Today());
    // The Tab key moves from the last field of a page to the next page. Leaving that field with the mouse doesn't.
    const auto leadsTo = [this](TWinControl& field, TTabSheet* page) {
        // The filter runs long after this call has ended, so it must hold `page` by value.
        // Shift+Tab is not handled here.
        lastFields_.emplace_back(field, [=, this](quint16 key, TShiftState shift) {
            if (key != Key::Tab || !shift.HasNoModifiers()) return false;
            OnSorguPCont->SetActivePage(page);
            return true;
        });
    };
    // The focus can rest on any button of the group, so each one gets a filter.
    for (int i = 0; i < Siralama->Items()->Count(); ++i) leadsTo(*Siralama->Button(i), genel_kisit);
    leadsTo(*BazTar, KisitTabSheet);
}

void TIzinRapForm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(197);
}

void TIzinRapForm::OnSorguPContChanging(TObject* Sender, bool& AllowChange) {
    TZuvuOnSorguFormEk::OnSorguPContChanging(Sender, AllowChange);
    // The base class decides first; this code can only turn a move down and doesn't allow one that
    // was refused.
    if (OnSorguPCont->ActivePage() != genel_kisit || DateIn(medDevirTarih->Text()) > 0) return;
    AllowChange = false;
    medDevirTarih->SetFocus();
    ShowNoteAt(*medDevirTarih, InvalidCarryDateText);
}

void TIzinRapForm::RaporBtn1Click(TObject* Sender) {
    const TDateTime carryDate = DateIn(medDevirTarih->Text()), base = DateIn(BazTar->Text());
    // The check in OnSorguPContChanging runs only when genel_kisit is left, so a report started
    // from that page needs its own.
    if (carryDate == 0) RefuseQuietly(*medDevirTarih, InvalidCarryDateText);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const TDataSet& Sirket = CurrentSirket();
    // Without a base date, service is counted up to today.
    RunReport<TIzinThread>(LeaveReportOptions{carryDate, base > 0 ? base : Today(), izingun->Checked(),
                                              CompanyMonth::Current(Sirket), GetLeaveBaseDateField(Sirket),
                                              Amount(Sirket, u"GUNLUK_SAAT")});
}

#include "moc_izin_rapor_form.cpp"
