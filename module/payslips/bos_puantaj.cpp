/*
 * Prints a list of the selected employees with empty quantity columns, and amount columns if
 * wanted, for the items of one wage code. The click handler checks the code, adds the restrictions
 * and hands the company's header as finished text to a report thread. The thread takes the item
 * columns from the first selected employee alone, so the selection must be held to a single wage
 * code.
 */
#include "module/payslips/bos_puantaj.h"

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
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/payslips/bos_puantaj.form.inc"

namespace {

const ProgramForm<TBospuantaj> registration;

// A restriction's caption is FirstField plus the position of its field, so the wage code at
// position 3 has caption 583.
enum Caption {
    EmployeeNumber = 154,
    Address = 155,
    SskNumber = 244,
    Done = 488,
    AmountText = 491,
    NotFound = 501,
    ValueText = 505,
    Title = 574,
    TaxOffice = 575,
    Period = 576,
    FirstField = 580,
    FirstName = 581,
    Surname = 582,
    WageCode = 583,
};
// Positions, counted from 0, in the column list that FormCreate passes to NameFields. If a column
// is inserted there before GRUPKODU, these must move too.
enum Field { NumberField = 0, WageCodeField = 3, GroupField = 4 };
// HeaderOf gives five lines and BuildReport adds two empty ones, so the item names stand in row 8.
// The naming columns are number, first name and surname.
constexpr int ItemNameWidth = 15, ItemNamesRow = 8, NamingColumns = 3;

QStringList HeaderOf(const TDataSet& company) {
    const auto text = [&](QStringView column) { return Text(company, column); };
    const auto line = [](int caption, const QString& value) -> QString {
        return PayrollText(caption) + u" : "_s + value;
    };
    const QStringList address{text(u"CADDE"), text(u"SOKAK"), text(u"KAPINO"), text(u"ILCE"), text(u"IL")};
    return {line(Title, text(u"UNVAN")), line(Address, address.join(u' ')),
            line(SskNumber, WorkplaceNumber(company).RegistryWithCheckDigits()),
            line(TaxOffice, text(u"V_DAIRE") + u"   "_s + text(u"V_HESAPNO")),
            line(Period, text(u"SIMDIKIAY") + u" / "_s + text(u"SIMDIKIYIL"))};
}

class TBosPuantajThread : public TListReportThread {
public:
    TBosPuantajThread(TRaporForm& form, bool withAmounts, QStringList header, QString company)
        : TListReportThread(form), tutar(withAmounts), header_(std::move(header)), company_(std::move(company)) {}

private:
    void BuildReport() override {
        TXQuery STQuery(nullptr);
        OpenSelected(STQuery, Sql(u"select * from sicilayotr where isyeri = %1", company_));
        for (const QString& line : header_) WriteTitle({line});
        WriteTitle({});
        WriteTitle({});

        std::vector<ReportColumn> columns{
            {PayrollText(EmployeeNumber)}, {PayrollText(FirstName)}, {PayrollText(Surname)}};
        // Starts with three empty cells, so that the first item's name stands above the fourth
        // column. With two items and amounts, both lists grow to 3 + 2 * 2 = 7 entries.
        Values names(columns.size());
        // Without a selected employee, there is no row to take a wage code from, so the sheet
        // keeps just the naming columns.
        for (const QString& name : STQuery.Eof() ? QStringList() : ItemNames(STQuery)) {
            for (const int caption : {ValueText, AmountText}) {
                if (caption == AmountText && !tutar) continue;
                names.push_back(name);
                columns.push_back({PayrollText(caption)});
            }
        }
        WriteTitle(std::move(names));
        WriteHeader(std::move(columns));
        RunLater([this] { RapFrm->RaporBook->SetPrintGridLines(true); });  // to fill in the sheet by hand
        ForEachRow(STQuery, [&] { WriteRow(ValuesOf(STQuery, {u"SICILNO", u"ADI", u"SOYADI"})); });
    }

    void FinishReport() override {
        RapFrm->ShowStatus(PayrollText(Done));
        FinishWideList(*RapFrm, ItemNamesRow, NamingColumns);
    }

    // Reads the items of the wage code for the company and month of the employee's row. The left
    // join keeps an item without a match in KYKM_AD, so that it still gets its columns.
    static QStringList ItemNames(const TDataSet& employee) {
        QStringList names;
        for (const TXQuery& item : Rows(Sql(
                 u"SELECT K.KYKM_ADI FROM HESAPDET D LEFT JOIN KYKM_AD K ON K.TIP = D.TIP AND K.SIRA_NO = D.SIRA_NO "
                 "WHERE %1 AND D.HESAPKODU = %2 ORDER BY D.TIP, D.SIRA_NO",
                 CompanyMonth::OfRow(employee).Condition(u"D"), Text(employee, u"HESAPKODU"))))
            names.append(Text(item, u"KYKM_ADI").left(ItemNameWidth));
        return names;
    }

    const bool tutar;
    const QStringList header_;
    const QString company_;
};

}  // namespace

void TBospuantaj::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    // The 25 captions and the 25 columns pair up by order, so both lists must be changed at the
    // same place.
    NameFields({580, 581, 582, 583, 584, 585, 586, 587, 588, 589, 590, 591, 592,
                593, 594, 595, 596, 597, 598, 599, 600, 601, 602, 603, 604},
               u"SELECT SICILNO,ADI,SOYADI,HESAPKODU,GRUPKODU,KOD_1,KOD_2,KOD_3,KOD_4,KOD_5,\n"
               "DETAY_KOD,UCRETI,UCRETTURU,GIRISTARIHI,CIKISTARIHI,SSKNO,SSKDURUM,SENDIKANO,\n"
               "TASARRUFNO,GOCMENMI,SAKATLIKDERECE,INDIRIMDILEK,EMEKLINO,DOGUMTARIHI,TASARRUFATABI\n"
               "FROM SICILAYOTR\nwhere isyeri is null"_s);
    OnSorguPCont->SetActivePage(genel_kisit);
}

// RaporBtn1Click also calls this check, since the report can't find its item columns without a
// valid code.
void TBospuantaj::heskodExit(TObject*) {
    const QString code = heskod->Text().trimmed();
    if (code.isEmpty()) Refuse(*heskod, EmptyFieldText);
    if (!HasRow(
            Sql(u"select HESAPKODU from hesap where %1 and hesapkodu = %2", MirMainForm->Month().Condition(), code)))
        Refuse(*heskod, NotFound);
}

void TBospuantaj::heskod_rehberClick(TObject*) { PickInto(*heskod, WageCodeLookup(MirMainForm->Month())); }
void TBospuantaj::sicilno1_rehberClick(TObject*) { PickInto(*sicilno1, EmployeeLookup()); }
void TBospuantaj::sicilno2_rehberClick(TObject*) { PickInto(*sicilno2, EmployeeLookup()); }

void TBospuantaj::KolayKisitlar() {
    RestrictRange(NumberField, FirstField, sicilno1->Text(), sicilno2->Text());
    Restrict({WageCodeField, IsEqual, Sql(u"%1", heskod->Text().trimmed()), WageCode});
    // The loop follows the order of the columns: grupkod restricts position 4 with caption 584,
    // and kod4 ends at position 8 with caption 588. The lower bound is left empty.
    for (int field = GroupField; const TZelEdit* code : {grupkod, kod1, kod2, kod3, kod4}) {
        RestrictRange(field, FirstField + field, {}, code->Text());
        ++field;
    }
}

void TBospuantaj::RaporBtn1Click(TObject* Sender) {
    heskodExit(Sender);
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    KolayKisitlar();
    RunReport<TBosPuantajThread>(tutarbas->Checked(), HeaderOf(*MirMainForm->xqPerGenel), CurrentCompany());
}

#include "moc_bos_puantaj.cpp"
