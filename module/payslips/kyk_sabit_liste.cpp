/*
 * Lists the rows that the selected employees have in SABITKYK, with quantity and amount, and sums
 * both at the end. The form settles the item kind and number first, lets the base class handle the
 * click, and then passes the choices, the company's header and its code to TKYKThread as plain
 * values. The thread reads the employees and runs one query for the items of each, adding to the
 * two sums as it writes the rows.
 */
#include "module/payslips/kyk_sabit_liste.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/shell/item_names.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/payslips/kyk_sabit_liste.form.inc"

namespace {

const ProgramForm<TKYKSabit_liste> registration;

enum Caption {
    EmployeeNumber = 154,
    Address = 155,
    SskNumber = 244,
    Description = 389,
    LookupTitle = 394,
    ItemNumber = 468,
    AmountText = 491,
    ValueText = 505,
    Total = 528,
    Title = 574,
    TaxOffice = 575,
    Period = 576,
    Name = 577,
    ItemName = 578,
    ItemType = 1309,
};
// The item index of the choice that covers all kinds. The indexes 0 to 2 before it stand for TIP 1
// to 3, so a chosen kind is always the index plus 1.
constexpr int AllKinds = 3;

using HeaderLines = std::vector<std::pair<int, QString>>;

HeaderLines HeaderOf(const TDataSet& company) {
    const auto text = [&](QStringView column) { return Text(company, column); };
    const QStringList address{text(u"CADDE"), text(u"SOKAK"), text(u"KAPINO"), text(u"POSTAKODU"), text(u"ILCE")};
    return {{Title, text(u"UNVAN")},
            {Address, address.join(u' ') + u'/' + text(u"IL")},
            {SskNumber, WorkplaceNumber(company).RegistryWithCheckDigits()},
            {TaxOffice, text(u"V_DAIRE") + u" / "_s + text(u"V_HESAPNO")},
            {Period, text(u"SIMDIKIAY") + u" / "_s + text(u"SIMDIKIYIL")}};
}

class TKYKThread : public TListReportThread {
public:
    TKYKThread(TRaporForm& form, int number, int kind, HeaderLines header, QString company)
        : TListReportThread(form),
          kykg_no(number),
          kykg_sec(kind),
          header_(std::move(header)),
          genel_isyeri(std::move(company)) {}

private:
    void BuildReport() override {
        for (const auto& [caption, value] : header_) WriteOverflowingTitle({PayrollText(caption), value});
        WriteTitle({});
        WriteHeader({{PayrollText(EmployeeNumber)},
                     {PayrollText(Name)},
                     {PayrollText(ItemName)},
                     {PayrollText(ValueText), zdstMiktar},
                     {PayrollText(AmountText), zdstTutar}});

        TXQuery StQuery(nullptr);
        OpenSelected(StQuery, Sql(u"select * from sicilayotr where isyeri = %1", genel_isyeri));
        ForEachRow(StQuery, [&] { WriteItemsOf(StQuery); });
        EndGroups();
        // The empty variants fill the name columns, so that the sums stand under the quantities
        // and amounts.
        WriteSummary({PayrollText(Total), Variant(), Variant(), degtop, tuttop});
    }

    void WriteItemsOf(const TDataSet& employee) {
        // With index 0 and number 5 the key is kind 1, number 5. With AllKinds the number isn't
        // used at all. The condition is SQL already, hence Raw in the query below.
        const QString chosen =
            kykg_sec == AllKinds ? u"S.TIP IN (1,2,3)"_s : ItemKey{kykg_sec + 1, kykg_no}.Condition(u"S").text;
        // Printed in the employee's first row only, since std::exchange empties both afterwards.
        // The query isn't affected, because it is built once before the first row. An employee
        // without matching items gets no row.
        QString number = Text(employee, u"SICILNO");
        QString name = NameOf(employee);
        for (const TXQuery& item :
             Rows(Sql(u"SELECT K.KYKM_ADI, S.DEGER, S.TUTAR FROM SABITKYK S LEFT JOIN KYKM_AD K ON K.TIP = S.TIP AND "
                      "K.SIRA_NO = S.SIRA_NO WHERE S.ISYERI = %1 AND S.SICILNO = %2 AND %3 ORDER BY S.TIP, S.SIRA_NO",
                      genel_isyeri, number, Raw(chosen)))) {
            degtop += Amount(item, u"DEGER");
            tuttop += Amount(item, u"TUTAR");
            WriteRow({std::exchange(number, {}), std::exchange(name, {}), Text(item, u"KYKM_ADI"), Text(item, u"DEGER"),
                      Text(item, u"TUTAR")});
            // The quantity and amount are passed as text, so columns 4 and 5 are aligned
            // explicitly. SatirNo is read when the lambda runs, and the lower limit keeps the row
            // from falling below 1.
            RunLater([this] { AlignRight(*RapFrm, std::max(SatirNo - 1, 1), 4, 5); });
        }
    }

    void FinishReport() override {
        RapFrm->ShowStatus(u"RAPOR TAMAMLANDI"_s);
        RapFrm->RapFormat();
    }

    const int kykg_no, kykg_sec;
    const HeaderLines header_;
    const QString genel_isyeri;
    double degtop = 0, tuttop = 0;
};

}  // namespace

void TKYKSabit_liste::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    // An item is identified by its kind and number together, as in the join of KYKM_AD. With
    // AllKinds the callback returns 0, which is no kind in this list.
    BindItemName(
        *kyk_adi, *kyk_no, [this] { return kykg->ItemIndex() == AllKinds ? 0 : kykg->ItemIndex() + 1; }, kykg);
}

void TKYKSabit_liste::kyk_no_rehberClick(TObject*) {
    PickInto(*kyk_no, {.table = u"KYKM_AD"_s,
                       .columns = {{u"SIRA_NO"_s, PayrollText(ItemNumber)},
                                   {u"KYKM_ADI"_s, PayrollText(Description)},
                                   {u"TIP"_s, PayrollText(ItemType)}},
                       .title = PayrollText(LookupTitle)});
}

void TKYKSabit_liste::RaporBtn1Click(TObject* Sender) {
    if (kyk_no->Text().trimmed().isEmpty()) {
        // A number may be left out only when all kinds are listed. It then becomes 0, so that the
        // conversion below has a figure to read.
        if (kykg->ItemIndex() != AllKinds) RefuseQuietly(*kyk_no, PayrollText(EmptyFieldText));
        kyk_no->SetText(u"0"_s);
    }
    const int number = int(TextToIntStrict(kyk_no->Text().trimmed()));
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // The header is read from the main form's dataset here, so the thread works with finished
    // texts and doesn't touch that dataset.
    RunReport<TKYKThread>(number, kykg->ItemIndex(), HeaderOf(*MirMainForm->xqPerGenel), CurrentCompany());
}

#include "moc_kyk_sabit_liste.cpp"
