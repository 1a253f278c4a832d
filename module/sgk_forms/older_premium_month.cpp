/*
 * Works out what one employee's line on a premium document of an older month contains: days,
 * earnings, leave and missing days. OlderPremiumEmployeesSql selects the rows, and an
 * OlderPremiumMonth is built from each one. Its constructor does the calculation in a fixed order:
 * limits per day, entry and exit, payroll, split into ordinary and mining days, and finally
 * missing days. Each step uses the results before it, and the remaining methods mostly read the
 * stored values and the options.
 */
#include "module/sgk_forms/older_premium_month.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/engine/results/report_routines.h"
#include "module/engine/results/sicil_ay_bilgi.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/missing_days.h"
#include "module/sgk_online/premium/law_codes.h"

namespace {

constexpr int FullMonth = 30;

}  // namespace

QString OlderPremiumEmployeesSql(const OlderPremiumOptions& options) {
    // Document kind and law are taken from the declared month, because they may have changed on the card since.
    const Raw kind(u"COALESCE(M.SSKBELGE, SICILAYOTR.SSKBELGE, '01')"_s);
    const Raw law(u"COALESCE(M.SSKKANUN, SICILAYOTR.SSKKANUN, '00000')"_s);
    QString sql = Sql(
        u"SELECT M.*, SICILAYOTR.ADI, SICILAYOTR.SOYADI, SICILAYOTR.ILKSOYADI, SICILAYOTR.SSKNO, SICILAYOTR.TCKIMLIK, "
        "COALESCE(M.SSK_DURUM, SICILAYOTR.SSKDURUM) SSKDURUM, SICILAYOTR.CINSIYETI, SICILAYOTR.GIRISTARIHI, "
        "SICILAYOTR.CIKISTARIHI, %1 BELGE, %2 "
        "KANUN, "
        "P.TSSK_NORM_GUN + P.TSSK_IZIN_GUN - P.TMADEN_GUN ODENENGUN FROM SICILAYOTR "
        "JOIN SICILAY M ON M.ISYERI = SICILAYOTR.ISYERI AND M.SICILNO = SICILAYOTR.SICILNO "
        "JOIN HESAP H ON H.ISYERI = M.ISYERI AND H.YIL = M.YIL AND H.AY = M.AY AND H.AYICI = 0 AND "
        "H.HESAPKODU = M.HESAPKODU LEFT JOIN PUAN P ON P.ISYERI = M.ISYERI AND P.SICILNO = M.SICILNO AND "
        "P.YIL = M.YIL AND P.AY = M.AY AND P.AYICI = 0 WHERE M.YIL = %3 AND M.AY = %4 AND M.AYICI = 0 AND H.SSK = 'E'",
        kind, law, options.month.year, options.month.month);
    // An ordinary document takes only employees whose current month is the declared one. A
    // difference may concern a month that is already closed.
    if (!options.isDifference) sql += u" AND SICILAYOTR.YIL = M.YIL AND SICILAYOTR.AY = M.AY"_s;
    // The document kind and law restrict the selection only for printing.
    if (!options.prints) return sql;
    // Without a chosen kind, an employee must have one on the month or the card. If '01' is
    // chosen, those with neither are found too, because `kind` falls back to '01'.
    sql += options.documentKind.isEmpty() ? u" AND COALESCE(M.SSKBELGE, SICILAYOTR.SSKBELGE) IS NOT NULL"_s
                                          : Sql(u" AND %1 = %2", kind, options.documentKind);
    // A blank law stands for the document without a law, which also takes in the laws for years of
    // service.
    QStringList laws = {options.KanunNo};
    if (options.KanunNo.trimmed().isEmpty()) {
        laws = {NoLaw.toString()};
        for (const QStringView each : ServiceYearLaws) laws += each.toString();
    }
    return sql + Sql(u" AND %1 IN (%2)", law, laws);
}

OlderPremiumMonth::OlderPremiumMonth(const OlderPremiumOptions& options, CompanyPayroll& payroll, const TDataSet& row,
                                     PremiumDocBuffers& buffers)
    : Row(row),
      options_(options),
      isRemission_(!options.isDifference &&
                   IsPremiumDocLawCode(options.prints ? options.KanunNo : Text(row, u"KANUN"))) {
    const double minimumWage = Amount(payroll.queries.Glob(), u"ASG_UCRET");
    // Worker bases start at the minimum wage, employer bases at the higher of that and SSK_TAB.
    const double floor =
        options.usesWorkerBases ? minimumWage : std::max(minimumWage, Amount(payroll.queries.Glob(), u"SSK_TAB"));
    // Rounded before it is multiplied by days: 1000 gives 33.33 a day. It is needed even if
    // `appliesFloor_` is false, because leave on a separate document uses it.
    dailyFloor_ = RoundDecimal(floor / FullMonth, 2);
    dailyCeiling_ = GetDailySSKCeiling(payroll.queries.Glob());
    appliesFloor_ = Session().Ver302() && Session().YTLSirket() && Count(payroll.Row(), u"SIMDIKIYIL") < 2005;

    const Employments& works = payroll.EmploymentsOf(Text(row, u"SICILNO"));
    Entry = works.LastEntryIn(options.month);
    Exit = works.LastExitIn(options.month);
    Calculate(payroll, buffers, works.LatestBegunBy(options.month.LastDay()));
    ComputeDaysAndEarnings();
    // A full month has no missing days to explain, so the absences are read only for fewer than
    // 30.
    if (Normal.days < FullMonth) ReadMissingDays(payroll.month, works);
}

void OlderPremiumMonth::Calculate(CompanyPayroll& payroll, PremiumDocBuffers& buffers,
                                  const std::optional<Employment>& work) {
    const CompanyMonth& month = payroll.month;
    const InCompany company(month.company);
    const QString employee = Text(Row, u"SICILNO");
    // An empty status counts as 'N' and an empty sex as 'E'. The dates come from the employments;
    // the card's dates are used only where none was found.
    const PremiumDocEmployee insured{.SicilAy = Row,
                                     .SskDurum = Letter(Row, u"SSKDURUM", 'N'),
                                     .Cinsiyet = Letter(Row, u"CINSIYETI", 'E'),
                                     .GirisTar = work ? work->entry : DateOf(Row, u"GIRISTARIHI"),
                                     .CikisTar = Exit ? Exit->exit : DateOf(Row, u"CIKISTARIHI")};
    if (options_.isDifference) {
        Pj = payroll.OpenPart(employee);
        FillFarkPremiumDocRecord(buffers, payroll.Parameters(), month, insured, Pj, options_.work);
        if (Pj.ssk_norm_gun + Pj.ssk_izin_gun <= 0) return;
        // Divides the earnings without leave by days. With 30 ordinary days, 10 of them mining, a
        // third goes to mining. Without ordinary days the share is 0.
        const double share = Pj.ssk_norm_gun == 0 ? 0 : Pj.maden_gun / Pj.ssk_norm_gun;
        Pj.maden_isvr_hes = (Pj.ssk_isvr_mat_hes - Pj.ssk_isvr_izin_hes) * share;
        Pj.maden_isci_hes = (Pj.ssk_isci_mat_hes - Pj.ssk_isci_izin_hes) * share;
        return;
    }
    Pj = payroll.OpenPart(employee);
    if (TSicilAyBilgi::BelongsToK5763M20(employee, month.company, month.year, month.month)) {
        // The copy must be made before the split, which changes `Pj`. LeaveOnSeparateDocument
        // later needs the leave that was removed here.
        whole_ = Pj;
        isRemission_ ? RemoveLeavePart(Pj) : KeepLeavePartOnly(Pj);
    }
    char kind = options_.work;
    // With the setting ITIBARICALISMA, days that were entered as underground work are declared as notional service.
    if (kind != 'H' && !Pj.itibari && IsNotional()) kind = kind == 'I' ? 'E' : 'I';
    FillPremiumDocRecord(buffers, payroll.queries.Parameters(), insured, Pj, kind);
}

// Adds the amounts carried over from earlier parts of the month (DEV_ columns) to the open part,
// then separates ordinary from mining work.
void OlderPremiumMonth::ComputeDaysAndEarnings() {
    const bool ofWorker = options_.usesWorkerBases;
    const double miningDays = FromEarlierParts(u"DEV_MADEN_GUN") + Pj.maden_gun;
    const double miningBase = ofWorker ? FromEarlierParts(u"DEV_MADEN_MAT") + Pj.maden_isci_hes
                                       : FromEarlierParts(u"DEV_MADEN_IMA") + Pj.maden_isvr_hes;
    const double base =
        ofWorker ? FromEarlierParts(u"DEV_NORMAL_MAT") + FromEarlierParts(u"DEV_IZIN_MAT") + Pj.ssk_isci_mat_hes
                 : FromEarlierParts(u"DEV_NORMAL_IMA") + FromEarlierParts(u"DEV_IZIN_IMA") + Pj.ssk_isvr_mat_hes;
    // Ordinary days are what is left after mining: 25 days, 5 days of leave and 10 mining days
    // give 25 + 5 - 10 = 20.
    Normal = {FromEarlierParts(u"DEV_NORMAL_GUN") + FromEarlierParts(u"DEV_IZIN_GUN") + Pj.ssk_norm_gun +
                  Pj.ssk_izin_gun - miningDays,
              base - miningBase};
    if (miningDays > 0) {
        // Earnings above the ceiling of the ordinary days are declared with the mining days.
        const double excess = options_.isDifference ? 0 : ZeroIfNegative(Normal.earnings - dailyCeiling_ * Normal.days);
        Mining = {miningDays, miningBase + excess};
        // A document for special work alone has one line, so the mining part takes the place of
        // the ordinary one, which is dropped. From here on `Normal` holds the mining days, and the
        // limits below apply to them.
        if (!options_.HasAllWork() && options_.work != 'H') Normal = std::exchange(Mining, {});
    }
    if (appliesFloor_ && Normal.days < FullMonth)
        Normal.earnings = std::max(Normal.earnings, dailyFloor_ * Normal.days);
    // Earnings without ordinary days, such as a later payment, would be cut to 0 by a ceiling of 0
    // days, so they are left as they are.
    if (Normal.days != 0)
        for (DaysAndEarnings* part : {&Normal, &Mining})
            part->earnings = std::min(part->earnings, dailyCeiling_ * part->days);
    Normal.earnings = RoundDecimal(Normal.earnings, 2);
}

// Reads missing days from recorded absences. An absence within the month only counts with its working days.
void OlderPremiumMonth::ReadMissingDays(const CompanyMonth& month, const Employments& works) {
    for (const TXQuery& entry :
         Rows(Sql(u"SELECT BASTAR, BITTAR, ISGUNU, 0 HAFTATATILI, IZINNEDKOD FROM SICIZIN WHERE %1 AND %2",
                  month.Employee(Text(Row, u"SICILNO")).ConditionOfEmployee(), MissingDaysCondition(month)))) {
        const double days = CountMissingDaysWithin(entry, works, month);
        if (days <= 0) continue;
        const QString reason = Text(entry, u"IZINNEDKOD");
        // Equal reasons are kept, and differing ones become 12 and stay so: 01 and 01 give 01, a
        // following 15 gives 12.
        MissingReason = MissingReason.value_or(reason) == reason ? reason : u"12"_s;
        // The fraction is cut off for each absence, so 2.5 days count as 2.
        MissingDays += int(days);
    }
}

// Applies only to printing a document for special work. Such an employee belongs elsewhere if he
// has no mining days or if his notional status doesn't match the chosen kind.
bool OlderPremiumMonth::BelongsToOtherDocument() const {
    return options_.prints && options_.work != 'H' && (AllMiningDays() == 0 || IsNotional() != (options_.work == 'I'));
}

// Mining days alone make a line only when not printing. A difference also needs one if days were
// already paid, even if the new calculation yields none.
bool OlderPremiumMonth::HasLine() const {
    return Normal.days > 0 || HasNoDays() || (!options_.prints && Mining.days > 0) ||
           (options_.isDifference && Amount(Row, u"ODENENGUN") > 0);
}

bool OlderPremiumMonth::IsNotional() const { return Pj.itibari || MirvalenFlag("ITIBARICALISMA"); }

// Returns the code for the reason of missing days. Days of notional service are missing on the ordinary document, and
// ordinary days are missing on the document for notional service.
QString OlderPremiumMonth::EgunNeden() const {
    const QString elsewhere = (Entry || Exit) && !options_.isDifference ? QString() : u"13"_s;
    // Recorded absences don't matter for notional service, since this comes before the check for
    // them.
    if (options_.work == 'I') return AllMiningDays() < FullMonth && IsNotional() ? elsewhere : QString();
    if (MissingReason) return *MissingReason;
    // The code is given only if the two kinds of days explain the month: 12 notional and 18
    // ordinary days make 30, while 12 and 15 leave 3 days open and give no code.
    const bool fillsMonth = AllMiningDays() + Normal.days == FullMonth;
    return options_.work == 'H' && AllMiningDays() > 0 && IsNotional() && fillsMonth ? elsewhere : QString();
}

// `daysAtFloor` sets the minimum: 5 days at 33.33 give at least 166.65, and 0 days switch the
// floor off.
DaysAndEarnings OlderPremiumMonth::LeaveOf(const puantaj_record& month, double daysAtFloor) const {
    const double base = options_.usesWorkerBases ? month.ssk_isci_izin_hesTabanAlti : month.ssk_isci_izin_hes;
    return {FromEarlierParts(u"DEV_IZIN_GUN") + month.ssk_izin_gun,
            RoundAmount(std::max(FromEarlierParts(u"DEV_IZIN_MAT") + base, dailyFloor_ * daysAtFloor))};
}

std::optional<DaysAndEarnings> OlderPremiumMonth::LeaveForTotals() const {
    if (!options_.isDifference) return HasPaidLeave() ? std::optional(PrintedLeave()) : std::nullopt;
    if (Pj.ssk_isvr_izin_hes <= 0) return {};
    // In a difference, the floor for leave applies only if the ordinary and leave days without
    // mining make less than a full month.
    const bool isShort = Pj.ssk_norm_gun + Pj.ssk_izin_gun - Pj.maden_gun < FullMonth;
    return LeaveOf(Pj, appliesFloor_ && isShort ? Pj.ssk_izin_gun : 0);
}

std::optional<DaysAndEarnings> OlderPremiumMonth::LeaveOnSeparateDocument() const {
    // `whole_` is set only if the payroll was split into work and leave. Unlike in the totals, the
    // floor applies here in every case.
    if (!isRemission_ || !whole_ || whole_->ssk_izin_gun <= 0) return {};
    return LeaveOf(*whole_, whole_->ssk_izin_gun);
}
