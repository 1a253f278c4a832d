/*
 * Loads a provision definition and writes one month's share of it for an employee.
 * ProvizyonHesapla takes the share from CalculateShare, subtracts what closed parts of the month
 * already hold, turns a net share into gross and stores the result in both lines within one
 * transaction.
 */
#include "module/utilities/provizyon.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/entry/puantaj_giris.h"

namespace {

constexpr int NotPaidText = 1937;

// Sums the amounts of all parts of these months.
double SumAmounts(const EmployeeMonth& month, ItemKey item, int firstMonth, int lastMonth) {
    return ReadNumber(Sql(u"SELECT SUM(TUTAR) FROM PUANTAJ WHERE %1 AND YIL = %2 AND AY BETWEEN %3 AND %4 AND %5",
                          month.ConditionOfEmployee(), month.year, firstMonth, lastMonth, item.Condition()));
}

// Sums what the closed parts of the month have in `column`.
double SumClosedParts(const EmployeeMonth& month, ItemKey item, QStringView column) {
    // The column name goes into the statement as raw SQL, so pass fixed names only.
    return ReadNumber(Sql(u"SELECT SUM(%1) FROM PUANTAJ WHERE %2 AND AYICI <> 0 AND %3", Raw(column.toString()),
                          month.ConditionOfAllParts(), item.Condition()));
}

}  // namespace

// Keeps a reference to `queries`, which must outlive this object. With an unknown code the numbers
// stay 0, so CoversMonth is false.
TProvizyon::TProvizyon(const QString& code, const TBordroGlobalQueries& queries, YearMonth month)
    : BordroGlobalQueries(queries) {
    TXQuery row(nullptr);
    if (!row.RecSQL(
            Sql(u"SELECT * FROM PERPROVIZYON WHERE ISYERI = %1 AND PROVIZYONKODU = %2", CurrentCompany(), code)))
        return;
    Kod = Text(row, u"PROVIZYONKODU");
    Aciklama = Text(row, u"ACIKLAMA");
    HesapKodu = Text(row, u"HESAPKODU");
    BaslangicAy = Count(row, u"BASLANGICAY");
    AySayisi = Count(row, u"AYSAYISI");
    OdenecekAy = Count(row, u"ODENECEKAY");
    // 0 means that the total is a gross amount.
    Brut = Count(row, u"BRUTNET") == 0;
    ToplamTutar = Amount(row, u"TOPLAMTUTAR");
    KesintiSiraNo = Count(row, u"KESINTISIRANO");
    HesaplanacakTip = Count(row, u"HESAPLANACAKTIP");
    ProvizyonTip = Count(row, u"PROVIZYONTIP");
    HesaplanacakSiraNo = Count(row, u"HESAPLANACAKSIRANO");
    ProvizyonSiraNo = Count(row, u"PROVIZYONSIRANO");
    SimdikiYil = month.year;
    SimdikiAy = month.month;
}

// Before the month of payment, each month gets an equal share of the total. From then on, what the payment cost beyond
// the accruals is spread over the remaining months.
double TProvizyon::CalculateShare(const EmployeeMonth& month) const {
    if (SimdikiAy < OdenecekAy) return ToplamTutar / AySayisi;
    const double paid = SumAmounts(month, PaidItem(), OdenecekAy, OdenecekAy);
    // A missing payment is an error only in the month of payment. Later, a payment that doesn't
    // exceed the accruals gives a share of 0.
    if (SimdikiAy == OdenecekAy && paid <= 0) throw Exception(GetIdText(NotPaidText));
    return ZeroIfNegative(paid - SumAmounts(month, ProvisionItem(), BaslangicAy, OdenecekAy - 1)) /
           (BaslangicAy + AySayisi - OdenecekAy);
}

double TProvizyon::CalculateGrossOfShare(const QString& SicilNo, double net) const {
    TPuantajGiris line;
    line.WithTransaction = false;
    line.SicilNo = SicilNo;
    line.Tip = HesaplanacakTip == Earning ? pgtKazanc : pgtYardim;
    line.SiraNo = quint8(HesaplanacakSiraNo);
    line.NetTutar = net;
    return line.TekBrutlestir(BordroGlobalQueries, false);
}

void TProvizyon::ProvizyonHesapla(const QString& SicilNo) const {
    if (!CoversMonth()) return;
    const EmployeeMonth month = CompanyMonth{{SimdikiYil, SimdikiAy}, CurrentCompany()}.Employee(SicilNo);
    const ItemKey items[] = {ProvisionItem(), {Deduction, KesintiSiraNo}};
    // Both lines are checked before the first update, so a missing one can't leave half a pair.
    for (const ItemKey item : items)
        if (!HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND %2", month.Condition(), item.Condition())))
            throw Exception(NotInPayrollText(item));

    // From the month of payment on, the share comes from the gross amounts in TUTAR, so it needs
    // no conversion even for a net definition.
    const bool isNet = !Brut && SimdikiAy < OdenecekAy;
    const double whole = CalculateShare(month);
    const double left = whole - SumClosedParts(month, ProvisionItem(), isNet ? u"NETI" : u"TUTAR");
    // A share of 1000 with 400 in closed parts leaves 600. With 1200 there, -200 is left, the
    // product is negative and the share becomes 0. The product also lets a negative share with a
    // negative remainder through, and a remainder that rounds to 0 is dropped.
    const double share = RoundAmount(left) * whole > 0 ? left : 0;
    QString assignments = Sql(u"TUTAR = %1", isNet ? CalculateGrossOfShare(SicilNo, share) : share);
    if (isNet && share > 0) assignments += Sql(u", NETI = %1", share);
    ConnTransaction transaction;
    for (const ItemKey item : items) ExecuteSql(LineUpdate(month, item, assignments));
    transaction.Commit();
}
