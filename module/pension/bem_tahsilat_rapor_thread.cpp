/*
 * Builds the pension report of a month: one query joins the month's employees with their
 * participation, insurer and deducted amounts, and each row becomes a line of the list. Rows
 * arrive sorted by company and contract, and a change of either ends one group and begins the
 * next. If a file name is given, each group also fills a PensionRequest, which is stored when the
 * group ends. Employees who lack a participation or a contract number are collected on the way and
 * named in the closing remark.
 */
#include "module/pension/bem_tahsilat_rapor_thread.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/reports/rapor_form.h"
#include "module/common/employee_list.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "platform/runtime/string_list.h"

namespace {

// The rate stays 0 for a contribution by amount. A previous period counts only if the current one
// follows it without a gap: an end on 31 March and a start on 1 April match, while a start on 2
// April leaves the date at 0.
ReportedParticipant ParticipantOf(const TDataSet& row) {
    const auto text = [&row](QStringView column) { return Text(row, column).trimmed(); };
    const auto date = [&row](QStringView column) { return row.FieldByName(column)->AsDateTime(); };
    return {
        .employee = Text(row, u"SICILNO"),
        .name = Text(row, u"ADI"),
        .surname = Text(row, u"SOYADI"),
        .identity = text(u"TCKIMLIK"),
        .birth = date(u"DOGUMTARIHI"),
        .phone = text(u"BEM_CEPTEL"),
        .mail = text(u"EMAIL"),
        .iban = text(u"BEM_IBAN"),
        .fund = Count(row, u"FONTIPI"),
        .rate = Count(row, u"KATKITIPI") == ByRate ? Amount(row, u"DEGERI") : 0,
        .start = date(u"BASTARIH"),
        .end = date(u"BITISTARIHI"),
        .reason = EndReason(Count(row, u"BITNEDENI")),
        .startOfPreviousPeriod = date(u"BEM_ONCEKI_BITIS") + 1 == date(u"BASTARIH") ? date(u"BEM_ONCEKI_BASLANGIC") : 0,
        .amount = Amount(row, u"BEM_TUTAR"),
        .baseRate = Amount(row, u"BEM_ORAN")};
}

// The company's record of the reported month comes first, and the general record is read only if
// there is none for that month.
void ReadCompany(TXQuery& Sirket, const CompanyMonth& month) {
    if (!Sirket.RecSQL(Sql(u"SELECT * FROM TUMSIRKETAYOTR WHERE ISYERI = %1 AND SYIL = %2 AND SAY = %3 AND SAYICI = 0",
                           month.company, month.year, month.month)))
        Sirket.RecSQL(Sql(u"SELECT * FROM SIRKET WHERE ISYERI = %1", month.company));
}

}  // namespace

TBEMTahsilatRaporThread::TBEMTahsilatRaporThread(TRaporForm& form, PensionReportOptions options)
    : TListReportThread(form), options_(std::move(options)) {}

// The outer SELECT has the name of the view SICILAYOTR, so that the user's restrictions apply to it.
QString TBEMTahsilatRaporThread::Select() const {
    // A period takes part if it overlaps the month: for March it begins before 1 April and is open
    // or ends on or after 1 March. A collection also accepts one whose last deduction month isn't
    // over yet, compared as year * 12 + month, so March 2024 is 24291.
    const YearMonth period = options_.period;
    // The last contribution may be deducted after the period has ended, so a collection includes such periods.
    const Raw stillCollected{IsCollection() ? Sql(u" OR B.TAHBITYIL * 12 + B.TAHBITAY >= %1", period.Number())
                                            : QString()};
    // Of an ended and an open period of the same employee, the report uses the one that the database sorts first by end
    // date.
    const QString participations =
        Sql(u"SELECT B.*, ROW_NUMBER() OVER (PARTITION BY B.ISYERI, B.SICILNO ORDER BY CASE WHEN B.BITTARIH IS NULL "
            u"THEN %1 WHEN B.BITTARIH < %3 THEN 3 ELSE 1 END, B.BITTARIH DESC) SIRA FROM BEMKATILIM B WHERE "
            "B.BASTARIH < %2 AND (B.BITTARIH IS NULL OR B.BITTARIH >= %3%4)",
            IsSqlServer() ? 0 : 2, SqlDate(period.LastDay() + 1), SqlDate(period.FirstDay()), stillCollected);
    // Begins at FROM because the query uses it twice, for the latest start and the latest end. It
    // sees only earlier periods that ended because the contribution changed.
    const Raw changedBefore{
        Sql(u"FROM BEMKATILIM O WHERE O.ISYERI = S.ISYERI AND O.SICILNO = S.SICILNO AND O.BASTARIH < K.BASTARIH AND "
            "O.BITNEDENI = %1",
            int(ContributionChanged))};
    // Also used twice, for the sum of the amounts and for the highest rate. Only a collection
    // passes the chosen deduction numbers, and without Rayici just the lines with AYICI 0 count.
    const Raw lines{
        Sql(u"FROM PUANTAJ P WHERE P.ISYERI = S.ISYERI AND P.SICILNO = S.SICILNO AND P.YIL = %1 AND P.AY = %2 "
            "AND P.TIP = 3 AND P.SIRA_NO IN (%3)%4",
            period.year, period.month, Raw(IsCollection() ? options_.RKesList.join(u',') : u"0"_s),
            Raw(options_.Rayici ? QString() : u" AND P.AYICI = 0"_s))};
    QString condition = Sql(u"S.YIL = %1 AND S.AY = %2 AND S.AYICI = 0", period.year, period.month);
    // Employees without a participation have no insurer, so they pass this restriction and can
    // still be named in the remark.
    if (!options_.RSigortaSirket.isEmpty())
        condition += Sql(u" AND (F.KODU = %1 OR K.SICILNO IS NULL)", options_.RSigortaSirket);
    // Drops companies whose GIZLI is 'E', with a missing value read as 'H', and those whose
    // current month isn't the reported one.
    if (PayrollSession().MerkezMi)
        condition +=
            Sql(u" AND S.ISYERI IN (SELECT ISYERI FROM SIRKET WHERE SIMDIKIYIL = %1 AND SIMDIKIAY = %2 AND %3(GIZLI, "
                u"'H') <> 'E')",
                period.year, period.month, Raw(GetIsNullFunc()));
    // The outer SELECT is needed because a WHERE can't use names such as BEM_TUTAR that its own
    // SELECT defines. It keeps the first-ranked participation of each employee, and employees
    // without one only if something was deducted. RBanka counts from 0 and the IBAN columns from
    // 1, so 0 reads IBAN_1.
    return Sql(
        u"SELECT * FROM (SELECT S.*, F.YEDEK9 SOZLESME_NO, F.KODU, F.ISMI, K.BITTARIH BITISTARIHI, K.SIGORTASIRKETI, "
        "K.BASTARIH, K.BITNEDENI, K.FONTIPI, K.KATKITIPI, K.DEGERI, K.SIRA, (SELECT C.IBAN_%1 FROM SICIL C WHERE "
        "C.ISYERI = "
        "S.ISYERI AND C.SICILNO = S.SICILNO) BEM_IBAN, (SELECT X.CEPTEL FROM SICILEK X WHERE X.ISYERI = S.ISYERI AND "
        "X.SICILNO = S.SICILNO) BEM_CEPTEL, (SELECT MAX(O.BASTARIH) %2) BEM_ONCEKI_BASLANGIC, (SELECT MAX(O.BITTARIH) "
        "%2) "
        "BEM_ONCEKI_BITIS, (SELECT SUM(P.TUTAR) %3) BEM_TUTAR, (SELECT MAX(P.NETI) %3) BEM_ORAN FROM SICILAYOTR S "
        "LEFT OUTER JOIN (%4) K ON (K.ISYERI = S.ISYERI AND K.SICILNO = S.SICILNO) LEFT OUTER JOIN BEMSIRKET F ON "
        "F.KODU = "
        "K.SIGORTASIRKETI WHERE %5) SICILAYOTR WHERE (SICILAYOTR.SIRA = 1 OR (SICILAYOTR.SIRA IS NULL AND "
        "SICILAYOTR.BEM_TUTAR > 0))",
        options_.RBanka + 1, changedBefore, lines, Raw(participations), Raw(condition));
}

// The order must match ValuesOfRow: 18 columns in every report, five more for a collection, and
// last the status that BuildReport appends when documents are made.
std::vector<ReportColumn> TBEMTahsilatRaporThread::Columns() const {
    std::vector<ReportColumn> columns;
    for (
        const QString& caption :
        u"İşyeri|İşv.Vergi Kimlik No|İşv.Vergi Dairesi|İşv.SGK Sicil No|Grup Sözleşme No|Kodu|Sigorta Firması|Sicil No|"
        "Adı|Soyadı|TC Kimlik No|Doğum Tarihi|Cep Telefonu|EPosta|Maaş Hes.IBAN|Fon Tipi|Çalışan Statüsü"_s.split(u'|'))
        columns.push_back({caption});
    columns.push_back({u"Katkı Payı Oranı"_s, zdstOran});
    if (IsCollection())
        columns.insert(columns.end(), {{u"Dönem(Yıl/Ay)"_s},
                                       {u"Maaş Ödeme Günü"_s},
                                       {u"Ödeme Tipi"_s},
                                       {u"Katkı Payının Mat.Oranı"_s, zdstOran},
                                       AmountColumn(u"Katkı Tutarı"_s)});
    if (MakesDocuments()) columns.push_back({u"Durumu"_s});
    return columns;
}

TListReportThread::Values TBEMTahsilatRaporThread::ValuesOfRow(const TDataSet& row, const TDataSet& Sirket,
                                                               const ReportedParticipant& p) const {
    const YearMonth period = options_.period;
    // Fund types 0 and 1 have names; any other number is shown as it is.
    const QString fund = QStringList{u"Faizli"_s, u"Faizsiz"_s}.value(p.fund, QString::number(p.fund));
    // The end is tested first, so someone who is both new and reported as ended appears with the
    // reason for the end.
    const QString status = p.IsReportedAsEnded(period) ? CaptionOf(p.reason)
                           : p.IsNew(period)           ? u"Yeni Giren"_s
                                                       : u"Mevcut Çalışan"_s;
    Values values = {Text(row, u"ISYERI"),
                     Text(Sirket, u"V_HESAPNO"),
                     Text(Sirket, u"V_DAIRE"),
                     WorkplaceNumber(Sirket).TextForBoxes(u'0'),
                     Text(row, u"SOZLESME_NO"),
                     Text(row, u"KODU"),
                     Text(row, u"ISMI"),
                     p.employee,
                     p.name,
                     p.surname,
                     p.identity,
                     Variant::Date(p.birth),
                     p.phone,
                     p.mail,
                     p.iban,
                     fund,
                     status,
                     p.rate};
    if (!IsCollection()) return values;
    const DateParts paid = DecodeDate(options_.ROdemeTar);
    values.insert(values.end(), {u"%1/%2"_s.arg(period.year).arg(period.month),
                                 u"%1/%2/%3"_s.arg(paid.year).arg(paid.month).arg(paid.day),
                                 options_.isAdditional ? u"EK KATKI"_s : u"KATKI"_s, p.baseRate, p.amount});
    return values;
}

// Only a collection has an amount column, so other reports close the group without a total row.
void TBEMTahsilatRaporThread::WriteEndOfCompany() {
    if (IsCollection())
        WriteTotals(u"TOPLAM"_s);
    else
        EndGroups();
}

void TBEMTahsilatRaporThread::BuildReport() {
    TXQuery StQuery(nullptr), QSirket(nullptr);
    StQuery.SQL()->SetText(Select());
    // The restrictions must be in the text before ORDER BY is added, since SQL expects WHERE
    // first. Company and contract lead the sorting, because the loop below finds groups by
    // comparing neighbouring rows.
    RapFrm->SetWhereClause(StQuery);
    StQuery.SQL()->Add(u" ORDER BY SICILAYOTR.ISYERI, SICILAYOTR.SOZLESME_NO "_s);
    RapFrm->SetOrderByClause(StQuery);
    StQuery.Open();
    WriteHeader(Columns());

    QString company, RSozlesmeNo;
    std::optional<PensionRequest> request;
    ForEachRow(StQuery, [&] {
        const QString ownCompany = Text(StQuery, u"ISYERI"), FSozlesmeNo = Text(StQuery, u"SOZLESME_NO");
        if (FSozlesmeNo.isEmpty()) {
            // Without a contract number the row isn't written and doesn't change the current
            // group. Rank 1 means that a participation exists and only the number is lacking;
            // otherwise the participation itself is missing.
            const bool participates = Count(StQuery, u"SIRA") == 1;
            (participates ? withoutContract_ : withoutParticipation_).append(Text(StQuery, u"SICILNO"));
            return;
        }
        if (ownCompany != company || FSozlesmeNo != RSozlesmeNo) {
            // The finished document is stored before the company's record is read anew and before
            // emplace replaces the request.
            if (request) request->Store();
            if (ownCompany != company) {
                // Totals follow a change of company, not of contract. No total row comes before
                // the first company, and with Skum the single one follows after the loop.
                if (!company.isEmpty() && !options_.Skum) WriteEndOfCompany();
                ReadCompany(QSirket, {options_.period, ownCompany});
            }
            company = ownCompany;
            RSozlesmeNo = FSozlesmeNo;
            if (MakesDocuments()) request.emplace(options_, QSirket, RSozlesmeNo);
        }
        // A copy is taken so that the rate can be completed once for both the list and the
        // document. The rate of the participation is a percentage and baseRate a fraction, so 3
        // becomes 0.03.
        ReportedParticipant participant = ParticipantOf(StQuery);
        // The line of a contribution that was typed has no rate, so the rate of the participation is reported.
        if (participant.amount != 0 && participant.baseRate == 0 && !options_.isAdditional)
            participant.baseRate = participant.rate / 100;
        Values values = ValuesOfRow(StQuery, QSirket, participant);
        // The text returned by Enter fills the status column, so it has to be the last value of
        // the row.
        if (request) values.push_back(request->Enter(participant));
        WriteRow(std::move(values));
    });
    // If the report was closed early, the document would lack employees, so it isn't stored.
    if (Terminated()) return;
    // Documents of earlier groups were stored in the loop, so only the last one is still open. No
    // row with a contract number means no request at all.
    if (request) request->Store();
    WriteEndOfCompany();
}

QString TBEMTahsilatRaporThread::Remark() const {
    QStringList remarks;
    // Adds a sentence with the employee numbers only if the list isn't empty, so both reasons can
    // appear together.
    const auto nameLeftOut = [&](const QStringList& employees, const QString& why) {
        if (!employees.isEmpty())
            remarks.append(u"Rapora alınmayan personel var, çünkü %1 Sicil no: "_s.arg(why) +
                           EmployeeListText(employees));
    };
    nameLeftOut(withoutParticipation_, u"katılımı girilmemiş. 263 numaralı programda giriniz."_s);
    nameLeftOut(withoutContract_,
                u"sigorta şirketinin grup sözleşme numarası girilmemiş. 262 numaralı programda giriniz."_s);
    // The inherited remark is used only when nobody was left out.
    return remarks.isEmpty() ? TListReportThread::Remark() : remarks.join(u' ');
}

void TBEMTahsilatRaporThread::FinishReport() {
    constexpr int numberColumn = 8, namingColumns = 3;
    // Column 8 is the employee number; together with first name and surname it makes the three
    // naming columns.
    FinishWideList(*RapFrm, 1, namingColumns, numberColumn);
}
