/*
 * Lets the clerk choose employees and options, then either prints premium pages or writes one
 * e-declaration file. The program number decides which of the two is made and whether it is for a
 * difference payroll. RaporBtn1Click first lets the base class complete the selection, then
 * collects the options once and hands them to an OlderPremiumRun. That object walks the selected
 * employees in a given order and passes each row, together with the payroll of its company, to the
 * page writer or the XML writer. The sort order is part of the logic: printing starts a new
 * document whenever the company differs from that of the row before.
 */
#include "module/sgk_forms/aylik_prim_bil_frm.h"

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/older_premium_pages.h"
#include "module/sgk_forms/older_premium_xml.h"
#include "module/sgk_forms/selected_employees.h"
#include "module/sgk_online/declarations.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/premium_codes.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/speed_button.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/aylik_prim_bil_frm.form.inc"

namespace {

const ProgramForm<TAylikPrimBilFrm> registration;

// Compared with ZelPrgNo() and ProgramStart::program, so the values must stay the numbers under
// which the programs are started.
enum Program { Document = 221, Declaration = 222, DifferenceDocument = 227, DifferenceDeclaration = 248 };

bool IsPrintProgram(int program) { return program == Document || program == DifferenceDocument; }

// One pass over the selected employees. It keeps only references to the form and the options, so
// both must outlive it. RaporBtn1Click uses it as a temporary: the destructor empties the status
// text at the end of that statement, before the message box or the printing follows.
class OlderPremiumRun {
public:
    OlderPremiumRun(TOnSorguForm& form, const OlderPremiumOptions& options) : form_(form), options_(options) {}
    ~OlderPremiumRun() { ShowStatus(form_, {}); }

    // Prints a document for each company, because each has its own SGK number and premium rates.
    void FillPages(GraphicForm& form) {
        // Empty until the first employee is met, so a selection without employees adds no pages.
        std::optional<OlderPremiumPages> pages;
        const CompanyPayroll* company = nullptr;
        ForEachEmployee(u"SICILAYOTR.ISYERI"_s, [&](CompanyPayroll& payroll, const TDataSet& employee) {
            // std::exchange stores the new company and returns the one before, so the test is true
            // at the first row and at each change. With rows of companies A, A, B, pages are begun
            // at rows 1 and 3. This needs rows sorted by company; otherwise a company would get
            // several documents.
            if (std::exchange(company, &payroll) != &payroll) {
                // Must come before emplace, which destroys the previous company's object.
                if (pages) pages->Finish();
                pages.emplace(form, options_, payroll);
            }
            pages->Add(employee);
        });
        // The last company has no following row that would finish it.
        if (pages) pages->Finish();
    }

    // Writes the e-declaration to a file and returns the message for the clerk.
    QString Declare(const QString& path) {
        // Made only when the first line is to be written. If it is still empty after the walk,
        // there was nobody to declare.
        std::optional<OlderPremiumXml> xml;
        QString first;
        // OlderPremiumMonth has to be given buffers, but nothing here reads them afterwards.
        PremiumDocBuffers unused;
        int lines = 0;
        // BELGE and KANUN come before the company, so rows of different companies can alternate.
        // Payrolls are therefore looked up per row and not replaced when the company changes.
        ForEachEmployee(u"BELGE, KANUN, SICILAYOTR.ISYERI"_s, [&](CompanyPayroll& payroll, const TDataSet& employee) {
            const OlderPremiumMonth month(options_, payroll, employee, unused);
            if (!month.HasLine()) return;
            // In a difference declaration the first LinesOfFirstPage lines are written whatever
            // their earnings. After them a line needs a positive sum: normal earnings of 100 and
            // mining earnings of -100 give 0, and the employee is left out without using up a line
            // number.
            if (options_.isDifference && lines >= OlderPremiumPages::LinesOfFirstPage &&
                month.Normal.earnings + month.Mining.earnings <= 0)
                return;
            // The company of the first written line supplies the company row for the whole
            // document; its code is kept for the message below.
            if (!xml) {
                xml.emplace(options_, payroll.Row());
                first = payroll.month.company;
            }
            xml->Add(month, ++lines);
        });
        // Returns before Save, so nothing is written to the chosen path when there are no
        // declarations.
        if (!xml || !xml->Document.Root().Find(u"BILDIRGELER")) return NobodyToDeclareText();
        xml->Document.Save(path);
        // The map has an entry for each company met in the rows, even if none of its employees got
        // a line.
        if (payrolls_.size() == 1) return DeclarationDoneText();
        return DeclarationDoneText() +
               u"\r\nDosyadaki bütün sigortalılar tek bir SGK sicil numarasıyla yazıldı (işyeri: %1). Başka "
               "işyerlerinin personeli için ayrı dosya oluşturunuz."_s.arg(first);
    }

private:
    // Calls work once per selected row. A company's payroll is made at its first row and reused
    // after that, because try_emplace constructs nothing when the key is already there.
    template <class Work>
    void ForEachEmployee(const QString& order, Work work) {
        const UnchangedPayroll unchanged;
        ForEachSelectedEmployee(
            SelectionOf(form_).Statement(OlderPremiumEmployeesSql(options_), order),
            [this](const QString& text) { ShowStatus(form_, text); },
            [&](const TDataSet& employee) {
                // Year and month come from the options and only the company from the row, so all
                // companies are worked out for the same month.
                const CompanyMonth month{options_.month, Text(employee, u"ISYERI")};
                work(payrolls_.try_emplace(month.company, month, options_.isDifference).first->second, employee);
            });
    }

    TOnSorguForm& form_;
    const OlderPremiumOptions& options_;
    // Keyed by company code. A std::map doesn't move its elements when others are added, which
    // FillPages relies on when it compares and keeps their addresses.
    std::map<QString, CompanyPayroll> payrolls_;
};

}  // namespace

// Both printing programs share one report id and both declaration programs the other. It has to be
// set before the form is created from `start`.
TForm* TAylikPrimBilFrm::Open(ProgramStart start) {
    start.reportId = IsPrintProgram(start.program) ? u"2178BB56-B028-4886-B416-916D346A65DD"_s
                                                   : u"DA8CAF21-A243-4891-9F0B-05D8D08DE612"_s;
    return FormOlustur<TAylikPrimBilFrm>(start);
}

bool TAylikPrimBilFrm::IsDifferencePayroll() const {
    return ZelPrgNo() == DifferenceDocument || ZelPrgNo() == DifferenceDeclaration;
}

void TAylikPrimBilFrm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    KanunNoAdi->NameOf = PremiumLaw;
    const bool prints = IsPrintProgram(ZelPrgNo());
    // Program 221 keeps the caption it already has. The others get theirs here: 227 text 1726, 248
    // text 1682 and 222 text 1559.
    if (ZelPrgNo() != Document) SetCaption(PayrollText(prints ? 1726 : IsDifferencePayroll() ? 1682 : 1559));
    ShowGraphicOutputOnly(*this, false);
    const auto show = [](bool visible, std::initializer_list<TControl*> controls) {
        for (TControl* control : controls) control->SetVisible(visible);
    };
    sirkum->Hide();
    grpBelge->SetVisible(prints);
    PrintTabSheet->SetTabVisible(prints);
    CBKisiEkle->SetVisible(ZelPrgNo() == Document);
    AsgariUcret->SetVisible(ZelPrgNo() != DifferenceDocument);
    show(!prints, {Ebildirge, Ebildirge_L, BrowseBtn});
    show(IsDifferencePayroll(), {fyil, fyil_L, fay, fay_L});
    if (!IsDifferencePayroll()) return;
    // Disabling the box only stops the clerk from changing it. ChosenOptions still reads its
    // index, so the index has to be set as well.
    cmbMahiyet->SetItemIndex(int(DocumentNature::Additional));
    cmbMahiyet->SetEnabled(false);
    cmbMahiyet_L->SetEnabled(false);
}

void TAylikPrimBilFrm::BrowseBtnClick(TObject*) {
    if (SaveD->Execute()) Ebildirge->SetText(SaveD->FileName);
}

// Reads the controls once, before any employee is read. A box without a choice has index -1: the
// nature then becomes the first one, and the work becomes 'H', as for any index other than 0 and
// 1.
OlderPremiumOptions TAylikPrimBilFrm::ChosenOptions() {
    OlderPremiumOptions options{.month = CompanyMonth::Current(),
                                .isDifference = IsDifferencePayroll(),
                                .prints = IsPrintProgram(ZelPrgNo()),
                                .nature = DocumentNature(std::max(cmbMahiyet->ItemIndex(), 0)),
                                .work = CBMaden->ItemIndex() == 0   ? 'E'
                                        : CBMaden->ItemIndex() == 1 ? 'I'
                                                                    : 'H',
                                .usesWorkerBases = AsgariUcret->ItemIndex() == 1,
                                .documentKind = BelgeTur->Text().left(2),
                                .KanunNo = KanunNo->Text(),
                                .ownerIdentityNumber = AraciTCNO->Text(),
                                .countsPersonsWithoutDays = CBKisiEkle->Checked()};
    if (!options.prints && ChosenFile(*Ebildirge).isEmpty()) RefuseQuietly(*Ebildirge, u"Dosya adını giriniz."_s);
    // fyil and fay are shown only for a difference payroll; otherwise the current month stays in
    // the options.
    if (!options.isDifference) return options;
    options.month = {fyil->AsInteger(), fay->AsInteger()};
    // A year typed as 08 is read as 8 and refused here.
    if (options.month.year < 1900 || options.month.year > 2079) RefuseQuietly(*fyil, u"Yılı dört basamakla giriniz."_s);
    if (options.month.month < 1 || options.month.month > 12) RefuseQuietly(*fay, u"Ayı 1 ile 12 arasında giriniz."_s);
    return options;
}

void TAylikPrimBilFrm::KanunNoRehClick(TObject*) { PickInto(*KanunNo, PremiumLawLookup()); }

void TAylikPrimBilFrm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const OlderPremiumOptions options = ChosenOptions();
    if (options.isDifference) {
        // Both calls adjust the form after the base class has handled the click and before the run
        // reads the selection from it.
        FarkYilAyKisitAyar(options.month.year, options.month.month);
        IncludeFormerEmployees(*this);
    }
    if (!options.prints) {
        const QString outcome = OlderPremiumRun(*this, options).Declare(ChosenFile(*Ebildirge));
        ShowMessageBox(outcome, InformationMessage);
        return;
    }
    GraphicForm form(u"AylikBil"_s, u"Aylık Prim ve Hizmet Belgesi"_s);
    OlderPremiumRun(*this, options).FillPages(form);
    form.Print(*this);
}

#include "moc_aylik_prim_bil_frm.cpp"
