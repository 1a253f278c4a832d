/*
 * Prints a monthly workforce form with one main page for each company among the selected insured
 * employees. The report button runs the base handler first, then counts each company's labour
 * force and turns the result into named page parameters. When CBAyHar is checked, a different
 * design is used and lists of the persons hired and left follow the main page. All companies go
 * into one GraphicForm, which is printed once at the end.
 */
#include "module/sgk_forms/isgucu_ciz.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/labour_force.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/isgucu_ciz.form.inc"

namespace {

const ProgramForm<TfrmIsgucuCiz> registration;

// The parameter name is category, sex letter and group joined together, so "Bsiz" with group "al"
// fills "Bsizeal", "Bsizkal" and "Bsiztopal". The names must match those in the design.
void AddHeadCounts(FormPage page, const QString& category, const QString& group, LabourForce::Heads heads) {
    page.Add(category + u'e' + group, QString::number(heads.men));
    page.Add(category + u'k' + group, QString::number(heads.women));
    page.Add(category + u"top"_s + group, QString::number(heads.men + heads.women));
}

void AddCountParams(FormPage page, const LabourForce& force) {
    // The order of both lists must follow the indexes of force.counts: the position of a name here
    // picks the row and column of the count. The empty first group gives plain names such as
    // "Blie".
    const QString categories[] = {u"Bsiz"_s, u"Bli"_s, u"Kis"_s, u"Oz"_s, u"Huk"_s, u"Ter"_s};
    const QString groups[] = {{}, u"al"_s, u"ay"_s, u"cal"_s};
    for (size_t category = 0; category < std::size(categories); ++category)
        for (size_t group = 0; group < std::size(groups); ++group)
            AddHeadCounts(page, categories[category], groups[group], force.counts[category][group]);
    AddHeadCounts(page, u"Yer"_s, {}, force.underground);
    page.Add(u"Calsaat"_s, FloatToDisplayStr(force.partTimeHours));
}

void AddHeaderParams(FormPage page, const CompanyPayroll& payroll) {
    const TDataSet& company = payroll.Row();
    page.Add(u"AY"_s, QString::number(payroll.month.month));
    page.Add(u"YIL"_s, QString::number(payroll.month.year));
    page.Add(u"IsAdres"_s, AddressOf(company));
    page.Add(u"IsUnvan"_s, Text(company, u"UNVAN"));
    page.Add(u"Istel"_s, Text(company, u"TELEFON"));
    page.Add(u"IskurNo"_s, Text(company, u"ISKURDOSYANO"));
    page.Add(u"IsFalan"_s, Text(company, u"YAPILAN_IS"));
    page.Add(u"fax"_s, Text(company, u"FAX"));
    page.Add(u"Isweb"_s, Text(company, u"WEB"));
    page.Add(u"Isemail"_s, Text(company, u"EPOSTA"));
}

// Describes one list design: how many persons fit on a page, the number that its first row carries
// in the parameter names, and whether it shows a reason of leaving.
struct Annex {
    QString page;
    int rows;
    int firstSlot;
    bool hasReason;
};

// Prints a list of persons on as many pages as it needs. Added pages are numbered after the design's three pages. Each
// page shows its company, because it may be filed separately.
void AddAnnex(GraphicForm& form, const Annex& annex, const std::vector<LabourForce::Person>& persons,
              const CompanyPayroll& payroll, int& lastPage) {
    // Stays empty until the first person, so an empty list adds no page.
    std::optional<FormPage> page;
    int index = 0;
    for (const LabourForce::Person& person : persons) {
        if (index % annex.rows == 0) {
            page = page ? form.AddClone(u"PAGE"_s + QString::number(++lastPage), annex.page)
                        : form.AddPage(annex.page, true);
            page->Add(u"IsUnvan"_s, Text(payroll.Row(), u"UNVAN"));
            page->Add(u"Donem"_s, payroll.month.Caption());
        }
        // The slot restarts on each page while Sira runs on. With 17 rows and first slot 111, the
        // 18th person goes to slot 111 of the second page with Sira 18. The slot must be taken
        // before index is incremented below.
        const QString slot = QString::number(annex.firstSlot + index % annex.rows);
        page->Add(u"Sira"_s + slot, QString::number(++index));
        if (annex.hasReason) page->Add(u"AlNeden"_s + slot, person.reasonOfLeaving);
        page->Add(u"AdSoy"_s + slot, person.name);
        page->Add(u"Meslek"_s + slot, person.duty);
        page->Add(u"SosDurum"_s + slot, person.socialStatus);
    }
}

}  // namespace

void TfrmIsgucuCiz::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, false);
    GirCikKisitAt = false;
    sirkum->SetEnabled(false);
}

void TfrmIsgucuCiz::OnSorguExit(TObject* Sender) {
    constexpr int wageKind = 13;
    TZuvuOnSorguFormEk::OnSorguExit(Sender);
    // Runs after the base handler, so restrictions present on these two fields at that point are
    // dropped each time the query is left.
    for (const int field : {wageKind, GirisTarIndex}) DropRestrictions(*this, field);
}

void TfrmIsgucuCiz::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const SelectionOf selection(*this);
    GraphicForm form(CBAyHar->Checked() ? u"IsgucuCiz"_s : u"IsgucuCiz2"_s, u"Aylık İşgücü Çizelgesi"_s);
    // Declared outside the loop so that page names stay unique across companies: the first added
    // page is PAGE4, and the next company continues from the last number used.
    int lastPage = 3;
    for (const QString& company : CompaniesWithInsuredEmployees(selection)) {
        CompanyPayroll payroll(company);
        const LabourForce force = CountLabourForce(payroll, selection, CBKisZaman->Checked());
        const FormPage page = form.AddPage(u"Page1"_s, false);
        AddCountParams(page, force);
        AddHeaderParams(page, payroll);
        if (!CBAyHar->Checked()) continue;
        AddAnnex(form, {u"Page2"_s, 22, 1, false}, force.hired, payroll, lastPage);
        AddAnnex(form, {u"Page3"_s, 17, 111, true}, force.left, payroll, lastPage);
    }
    form.Print(*this, Koordinat);
}

#include "moc_isgucu_ciz.cpp"
