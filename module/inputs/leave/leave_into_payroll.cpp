#include "module/inputs/leave/leave_into_payroll.h"

#include "framework/data/sql.h"
#include "framework/data/zsp_call.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/company_parameters.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/holidays.h"
#include "module/common/payroll_numbers.h"
#include "module/common/row_dates.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/days/line_days.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/records/automatic_leave.h"
#include "platform/runtime/rounding.h"

namespace {

// A payroll line that the employee has, with the unit in which its item counts.
struct FoundLine {
    ItemKey item;
    double valuePerDay = 1;
    LineDayRule days;  // how all of the employee's lines count days
};

std::optional<FoundLine> FindLine(const EmployeeMonth& month, const TDataSet& Sirket,
                                  const QString& definitionCondition) {
    TXQuery line(nullptr);
    if (!line.RecSQL(Sql(
            u"SELECT D.TIP, D.SIRA_NO, D.CARPAN, M.UCRET_NEVI, H.GUNLUK_SAAT, P.SICILNO FROM SICILAY M "
            u"INNER JOIN HESAP H ON "
            "(%2 AND H.HESAPKODU = M.HESAPKODU) INNER JOIN HESAPDET D ON (%3 AND D.HESAPKODU = M.HESAPKODU) LEFT OUTER "
            "JOIN PUANTAJ P ON (%4 AND P.TIP = D.TIP AND P.SIRA_NO = D.SIRA_NO) WHERE %1 AND %5 ORDER BY D.TIP, "
            "D.SIRA_NO",
            month.Condition(u"M"), month.CompanyMonth::Condition(u"H"), month.CompanyMonth::Condition(u"D"),
            month.Condition(u"P"), Raw(definitionCondition))) ||
        Text(line, u"SICILNO").isEmpty())
        return std::nullopt;
    const LineDayRule days{Letter(line, u"UCRET_NEVI"), GetDailyHours(line, Sirket)};
    return FoundLine{ItemKey::OfRow(line), ValueOfDay(Letter(line, u"CARPAN"), days.wageKind, days.dailyHours), days};
}

std::optional<FoundLine> FindItemLine(const EmployeeMonth& month, const TDataSet& Sirket, ItemKey item) {
    return FindLine(month, Sirket, item.Condition(u"D").text);
}

std::optional<FoundLine> FindDayKindLine(const EmployeeMonth& month, const TDataSet& Sirket, char dayKind) {
    return FindLine(month, Sirket, Sql(u"D.SSK_GUN = %1", dayKind));
}

std::optional<FoundLine> FindLeaveLine(const EmployeeMonth& month, const TDataSet& Sirket,
                                       std::optional<ItemKey> item) {
    return item ? FindItemLine(month, Sirket, *item) : FindDayKindLine(month, Sirket, 'I');
}

// Overwrites the item's payroll line with days of paid-out leave, less `paidValue`, which earlier parts of the month
// have paid. If the line already pays other leave, pass its old value as a negative `paidValue`, so that both are paid.
bool WriteLeaveDaysLine(BatchRun& run, const EmployeeMonth& month, const TDataSet& SicilAy, const TDataSet& Sirket,
                        ItemKey item, double days, double paidValue) {
    const std::optional<FoundLine> line = FindItemLine(month, Sirket, item);
    if (!line || line->valuePerDay == 0) {
        run.Note(line ? u"Personel %1: izni puantaja yazılmadı, çünkü günlük çalışma saati girilmemiş. 1 numaralı "
                        "programda giriniz."_s.arg(month.employee)
                      : MissingLineNote(month.employee, item));
        return false;
    }
    GrossedNets nets(month);
    nets.SetValue(SicilAy, Sirket, item, ZeroIfNegative(days * line->valuePerDay - paidValue));
    nets.GrossUp(SicilAy);
    return true;
}

// Writes the days into the leave line and takes them off the line of normal days.
void MoveDaysToLeave(const EmployeeMonth& month, const FoundLine& leave, double days, double total) {
    const auto number = [](double value) { return u'#' + Sql(u"%1", value); };
    const auto whole = [](int value) { return u'#' + QString::number(value); };
    const QStringList arguments = {whole(month.year),        whole(month.month),    u'$' + month.employee,
                                   u'$' + month.company,     number(days),          number(total),
                                   whole(leave.item.number), whole(leave.item.kind)};
    TZSPCall call(nullptr);
    call.StoredProcName = u"GUNAYARLA"_s;
    for (int i = 0; i < arguments.size(); ++i) call.SetParams(i, arguments[i]);
    call.Run();
}

void WriteTakenLeave(BatchRun& run, const EmployeeMonth& month, const TDataSet& SicilAy, const TDataSet& Sirket,
                     std::optional<ItemKey> item, double days) {
    // Without a leave line, the days would only be taken off the employee's normal days and wage.
    const std::optional<FoundLine> leave = FindLeaveLine(month, Sirket, item);
    if (!leave)
        return run.Note(item
                            ? MissingLineNote(month.employee, *item)
                            : u"Personel %1: izni puantaja yazılmadı, çünkü bu ayki puantajında izin kalemi yok."_s.arg(
                                  month.employee));
    if (const double taken = ReadEarlierParts(month, leave->item).deger; taken != 0)
        days = ZeroIfNegative(days - taken / leave->valuePerDay);
    // Sums the lines here. The engine's total is rounded up to whole premium days, so it would pay hours that nobody
    // worked.
    const double total = SumLineDays(month, leave->days);
    MoveDaysToLeave(month, *leave, days, total);
    // A month of 31 days can have more days of leave than normal days. Such leave must not make a whole month longer
    // than 30 days.
    constexpr double wholeMonth = 30;
    const double moved = SumLineDays(month, leave->days);
    if (RoundHalfAway(moved - total, 6) > 0) {
        const double written =
            std::max(RoundHalfAway(days - std::max(moved - std::max(total, wholeMonth), 0.0), 6), 0.0);
        if (written < days) MoveDaysToLeave(month, *leave, written, total);
        run.Note(
            u"Personel %1: izni %2 gün, ama bu ay o kadar normal çalışma günü yok. Puantaja %3 gün izin yazıldı."_s.arg(
                month.employee, FloatToText(days), FloatToText(written)));
    }
    GrossedNets nets(month);
    for (const auto& line : {leave, FindDayKindLine(month, Sirket, 'N')})
        if (line) nets.SetValue(SicilAy, Sirket, line->item, ReadLine(month, line->item).deger, LineChange::Amount);
    SettleWageRounding(month);
    nets.GrossUp(SicilAy);
}

struct MonthLeave {
    double taken = 0, closed = 0;
};

void ProcessEmployeeLeave(BatchRun& run, const EmployeeMonth& month, const TBordroGlobalQueries& parameters,
                          const LeaveItems& items, MonthLeave days) {
    const TDataSet& Sirket = parameters.xqPerGenel();
    const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters, month.employee, month.company);
    if (days.taken > 0) WriteTakenLeave(run, month, *SicilAy, Sirket, items.taken, days.taken);
    if (days.closed > 0 && WriteLeaveDaysLine(run, month, *SicilAy, Sirket, *items.closed, days.closed,
                                              ReadEarlierParts(month, *items.closed).deger))
        StoreItemOfClosings(month, *items.closed);
    if (SicilAy->Found() && IsYes(*SicilAy, u"NETTENGIT"))
        GrossUpAllKYKLines(*SicilAy, parameters.Parameters(), {.WriteWageNets = true, .SpreadOverAllLines = true});
}

// Returns the leave by the DatabaseKey of the employee's number.
QHash<QString, MonthLeave> ReadMonthLeave(const CompanyMonth& month, const QString& entryCondition) {
    QHash<QString, MonthLeave> days;
    const QHash<QString, Employments> employments = Employments::OfCompany(month.company);
    for (const TXQuery& entry :
         Rows(Sql(u"SELECT Z.SICILNO, Z.ISGUNU, Z.BASTAR, Z.BITTAR, Z.NEDENKODU FROM IZINAY Z WHERE %1",
                  Raw(entryCondition)))) {
        Leave leave{std::fabs(Amount(entry, u"ISGUNU")), StoredDay(entry, u"BASTAR"), StoredDay(entry, u"BITTAR")};
        const bool isClosed = Letter(entry, u"NEDENKODU") == 'K';
        // The end date of a closed balance only shows its number of days. The balance is paid whole in the month in
        // which it begins.
        if (isClosed && leave.returnDate == leave.start + std::trunc(leave.days)) leave.returnDate = leave.start;
        const QString number = DatabaseKey(Text(entry, u"SICILNO"));
        const Employments& works = employments[number];
        if (!isClosed) {
            const TDateTime returnDate = works.FirstDayAfterLeave(leave.start, leave.returnDate);
            if (returnDate != leave.returnDate)
                leave = {CountLeaveUntil(leave, month.company, returnDate - 1), leave.start, returnDate};
        } else if (works.EndIn(month)) {
            leave.returnDate =
                std::min(leave.returnDate, month.LastDay() + 1);  // paid whole in the employee's last month
        }
        (isClosed ? days[number].closed : days[number].taken) += LeaveDaysInMonth(leave, month);
    }
    return days;
}

// Splits leave that goes on beyond an exit in this month, so that the days after the exit stay in the balance.
void SplitLeaveOfLeavers(const CompanyMonth& month, const QString& employeesSql) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT S.SICILNO, S.CIKISTAR FROM SICIL S WHERE S.ISYERI = %1 AND S.SICILNO IN (%2) AND S.CIKISTAR "
                  "BETWEEN %3 AND %4 AND NOT %5",
                  month.company, Raw(employeesSql), SqlDate(month.FirstDay()), SqlDate(month.LastDay()),
                  TransferredLeaveCondition(u"S"))))
        SplitLeaveAtExit(month.Employee(Text(row, u"SICILNO")), StoredDay(row, u"CIKISTAR"));
}

}  // namespace

double LeaveDaysInMonth(const Leave& leave, const CompanyMonth& month) {
    return CountLeaveUntil(leave, month.company, month.LastDay()) -
           CountLeaveUntil(leave, month.company, month.FirstDay() - 1);
}

void WriteLeaveIntoPayroll(BatchRun& run, const QString& employeesSql, const LeaveItems& items) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const TBordroGlobalQueries parameters(month);
        const UnchangedPayroll unchanged;
        const QString kinds = items.closed ? Sql(u"(Z.NEDENKODU = 'I' OR Z.NEDENKODU = 'K' AND NOT %1)",
                                                 PaidWithOtherItemCondition(u"Z", *items.closed))
                                           : u"Z.NEDENKODU = 'I'"_s;
        const QString entryCondition =
            Sql(u"Z.ISYERI = %1 AND Z.SICILNO IN (%2) AND %3", month.company, Raw(employeesSql), Raw(kinds));
        const QHash<QString, MonthLeave> leave = ReadMonthLeave(month, entryCondition);
        run.ForEachEmployee(
            Sql(u"SELECT DISTINCT Z.ISYERI, Z.SICILNO FROM IZINAY Z WHERE %1 ORDER BY Z.SICILNO", Raw(entryCondition)),
            [&](const TXQuery& row) {
                const EmployeeMonth his = month.Employee(Text(row, u"SICILNO"));
                const MonthLeave days = leave.value(DatabaseKey(his.employee));
                if (days.taken > 0 || days.closed > 0) ProcessEmployeeLeave(run, his, parameters, items, days);
            });
    });
}

void CloseLeave(BatchRun& run, const QString& employeesSql, bool leaversOnly, std::optional<ItemKey> item) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const TBordroGlobalQueries parameters(month);
        const UnchangedPayroll unchanged;
        SplitLeaveOfLeavers(month, employeesSql);
        const Raw balances{Sql(
            u"FROM IZINBAKIYE WHERE ISYERI = %1 AND SICILNO IN (%2) AND NOT %3 AND %4", month.company,
            Raw(employeesSql), TransferredLeaveCondition(u"IZINBAKIYE"),
            leaversOnly ? Raw(Sql(u"CIKISTAR BETWEEN %1 AND %2", SqlDate(month.FirstDay()), SqlDate(month.LastDay())))
                        : HasNotLeftBefore(month.FirstDay()))};
        // Leave that a program closed in this month but didn't pay goes back to the balance, so that it can be paid.
        DeleteUnpaidClosings(month, {Sql(u"SELECT SICILNO %1", balances)});
        bool closes = false;
        const auto close = [&](const TXQuery& row) {
            const EmployeeMonth his = month.Employee(Text(row, u"SICILNO"));
            const double balance = Amount(row, u"BAKIYEIZIN");
            if (balance < 0) return ReduceClosings(his, -balance);
            if (balance == 0) return;
            const TDateTime exit = StoredDay(row, u"CIKISTAR");
            const TDateTime day = month.Contains(exit) ? exit : month.FirstDay();
            if (IsStored({his.company, his.employee, day, LeavePaidOut}))
                return run.Note(u"Personel %1: izni %2 tarihinde zaten kapatılmış, yeniden kapatılmadı."_s.arg(
                    his.employee, DateToText(day)));
            const bool isFirst = !HasClosings(his);
            CloseBalance(his, day, balance);
            closes = true;
            if (!item) return;
            const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters, his.employee, his.company);
            // If the line already pays leave that was closed earlier in this month, the new days are added to it.
            const double paid = isFirst ? 0 : ReadLine(his, *item).deger;
            if (WriteLeaveDaysLine(run, his, *SicilAy, parameters.xqPerGenel(), *item, balance, -paid))
                StoreItemOfClosings(his, *item);
        };
        run.ForEachEmployee(Sql(u"SELECT ISYERI, SICILNO, CIKISTAR, BAKIYEIZIN %1 ORDER BY SICILNO", balances), close);
        if (closes && !item)
            run.Note(
                u"İzinler kapatıldı, ama puantaja yazılmadı. Ödenecekse \"Puantaja Kayıt Yapılsın\" kutusunu "
                "işaretleyip yeniden çalıştırınız."_s);
    });
}
