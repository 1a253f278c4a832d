/*
 * Runs the form behind four program numbers, which either print the monthly premium document or
 * write the premium declaration to a file, for the current month or for the differences of an
 * earlier one. The program number decides which controls FormCreate shows and which of them are
 * read later. RaporBtn1Click drives the run: ChosenOptions turns the controls into options and
 * refuses bad input, Selection builds the SQL from them, and a PremiumRun works on both. The
 * result goes to Print or to Declare, and Declare can also send the written files to SGK.
 */
#include "module/sgk_online/premium/kanun5510_madde80_aylik_prim_bil_frm.h"

#include <QFileInfo>

#include "framework/controls/code_name.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/employee_list.h"
#include "module/common/other_months.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/running_rights.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/portal/sgk_online.h"
#include "module/sgk_online/premium/declaration_files.h"
#include "module/sgk_online/premium/declaration_xml.h"
#include "module/sgk_online/premium/law_codes.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/premium_run.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/premium_codes.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"

#include "module/sgk_online/premium/kanun5510_madde80_aylik_prim_bil_frm.form.inc"

namespace {

const ProgramForm<TKanun5510Madde80AylikPrimBilFrm> registration;

// Compared with ZelPrgNo(). The first two differ in their output, paper or file, and the last two
// are the same pair for differences.
enum Program { Document = 221, Declaration = 222, DifferenceDocument = 227, DifferenceDeclaration = 248 };
constexpr int CumulationQuestion = 14520;

// Takes the number as an argument because Open needs the answer before a form exists.
bool IsPrintProgram(int program) { return program == Document || program == DifferenceDocument; }

// After the format was changed, the entered name may still be that of a file in the other format, which must not be
// overwritten.
bool IsNameOfOtherFormat(const QString& path, bool isXml) {
    // The suffix is what follows the last dot, so "ocak.2.XML" gives "xml". A name without an
    // ending, or with one that isn't listed, passes for both formats.
    const QString ending = LowerAscii(QFileInfo(path).suffix());
    return isXml ? ending == u"txt" || ending == u"xls" || ending == u"xlsx" : ending == u"xml";
}

void SetAllVisible(std::initializer_list<TControl*> controls, bool visible) {
    for (TControl* control : controls) control->SetVisible(visible);
}

}  // namespace

TForm* TKanun5510Madde80AylikPrimBilFrm::Open(ProgramStart start) {
    // The report must be set before the form is created from start. The two printing programs
    // share one report id and the two declaration programs share the other.
    start.reportId = IsPrintProgram(start.program) ? u"2178BB56-B028-4886-B416-916D346A65DD"_s
                                                   : u"DA8CAF21-A243-4891-9F0B-05D8D08DE612"_s;
    return FormOlustur<TKanun5510Madde80AylikPrimBilFrm>(start);
}

bool TKanun5510Madde80AylikPrimBilFrm::IsPrintMode() const { return IsPrintProgram(ZelPrgNo()); }
bool TKanun5510Madde80AylikPrimBilFrm::IsDifference() const {
    return ZelPrgNo() == DifferenceDocument || ZelPrgNo() == DifferenceDeclaration;
}
// Index 0 is XML. With another index, or with nothing chosen (-1), the format counts as text.
bool TKanun5510Madde80AylikPrimBilFrm::IsXmlFormat() const { return rgEBildirgeFormat->ItemIndex() == 0; }

// --- Options ---

void TKanun5510Madde80AylikPrimBilFrm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    KanunNoAdi->NameOf = PremiumLaw;
    // Document keeps the caption it already has. DifferenceDocument gets text 1726,
    // DifferenceDeclaration 1682 and Declaration 1559.
    if (ZelPrgNo() != Document) SetCaption(PayrollText(IsPrintMode() ? 1726 : IsDifference() ? 1682 : 1559));
    BelgeTur->Items()->Append(PremiumDocumentKinds());
    BelgeTur->SetItemIndex(0);
    ShowGraphicOutputOnly(*this, true);
    grpBelge->SetVisible(IsPrintMode());
    PrintTabSheet->SetTabVisible(IsPrintMode());
    CBKisiEkle->SetVisible(ZelPrgNo() == Document);
    grpDosya->SetVisible(!IsPrintMode());
    CBSgkGonder->SetVisible(!IsPrintMode() && IsVersionAtLeast5010() &&
                            !PortalCredentialsText(CurrentCompany()).isEmpty());
    Panel1->SetVisible(ZelPrgNo() == Declaration);
    SetAllVisible({fyil, fyil_L, fay, fay_L}, IsDifference());
    if (IsDifference()) {
        // A difference is declared as additional, so the choice is set here and locked.
        // ChosenOptions still reads it from the disabled box.
        cmbMahiyet->SetItemIndex(int(DocumentNature::Additional));
        cmbMahiyet->SetEnabled(false);
        cmbMahiyet_L->SetEnabled(false);
    }
    // The click handlers are called by hand so that the dependent controls match the initial state
    // before the user clicks anything.
    rgEBildirgeFormatClick(Sender);
    cbFarkGVDahilClick(Sender);
}

void TKanun5510Madde80AylikPrimBilFrm::rgEBildirgeFormatClick(TObject* Sender) {
    // The tax number controls depend on the format as well as on sirkum, so a change of format
    // must update them too.
    sirkumClick(Sender);
    cbBasliklar->SetVisible(!IsXmlFormat());
    cbBasliklar->SetChecked(false);
}

void TKanun5510Madde80AylikPrimBilFrm::sirkumClick(TObject*) {
    // More than appearance: ChosenOptions reads the company from edtVKN_Isyeri only while that box
    // is visible, so text left in a hidden box has no effect.
    SetAllVisible({edtVKN_Isyeri, edtVKN_Isyeri_L, rhbrbtn1}, sirkum->Checked() && sirkum->Visible() && !IsXmlFormat());
}

void TKanun5510Madde80AylikPrimBilFrm::cbFarkGVDahilClick(TObject*) {
    SetAllVisible({farkBasAy_L, farkBasAy, farkBasYil, farkBitAy_L, farkBitAy, farkBitYil}, cbFarkGVDahil->Checked());
}

void TKanun5510Madde80AylikPrimBilFrm::BrowseBtnClick(TObject*) {
    // The order of the text filters matters, because the chosen filter is recognised by its
    // position below.
    SaveD->Filter = IsXmlFormat() ? u"XML|*.XML"_s : u"Text (Tab Delimited)|*.txt|Excel|*.xlsx"_s;
    SaveD->DefaultExt = IsXmlFormat() ? u"XML"_s : u"txt"_s;
    if (!SaveD->Execute()) return;
    Ebildirge->SetText(SaveD->FileName);
    // FilterIndex counts from 1, so 1 is the text filter and 2 is Excel. Write uses this value
    // only for a path that doesn't end in .txt.
    if (!IsXmlFormat()) excelFileFormat_ = SaveD->FilterIndex == 1 ? xlTextWindows : xlOpenXMLWorkbook;
}

// Relies on RefuseQuietly not returning, since nothing else here keeps a month such as 13 from
// reaching the result. Both limits of each range are accepted.
YearMonth TKanun5510Madde80AylikPrimBilFrm::ReadMonth(TZelEdit& year, TZelEdit& month) {
    if (year.AsInteger() < 1900 || year.AsInteger() > 2079) RefuseQuietly(year, u"Yılı dört basamakla giriniz."_s);
    if (month.AsInteger() < 1 || month.AsInteger() > 12) RefuseQuietly(month, u"Ayı 1 ile 12 arasında giriniz."_s);
    return {year.AsInteger(), month.AsInteger()};
}

// Validates while it reads, so it must run before the selection is built and before a file is
// written. Refusals name the control that has to be corrected.
PremiumOptions TKanun5510Madde80AylikPrimBilFrm::ChosenOptions() {
    PremiumOptions options{
        .isDifference = IsDifference(),
        .nature = DocumentNature(std::max(cmbMahiyet->ItemIndex(), 0)),
        .cumulates = sirkum->Checked(),
        .companyWithTaxNumber = edtVKN_Isyeri->Visible() ? edtVKN_Isyeri->Text().trimmed() : QString(),
        .sorting = Siralama->ItemIndex(),
        .prints = IsPrintMode(),
        .isXml = IsXmlFormat()};
    // Asked only if a company was entered. An answer other than Yes ends the run without a further
    // message.
    if (!options.companyWithTaxNumber.isEmpty() &&
        ShowMessageBox(options.companyWithTaxNumber + u' ' + PayrollText(CumulationQuestion), QuestionMessage) != mrYes)
        RefuseQuietly(*edtVKN_Isyeri, {});

    if (IsPrintMode()) {
        // The default is written back into the control, so the user sees which law the document
        // was printed for.
        if (KanunNo->Text().trimmed().isEmpty()) KanunNo->SetText(NoLaw.toString());
        options.KanunNo = KanunNo->Text().trimmed();
        // The list text begins with the two-character code of the document kind, and only that
        // code is passed on.
        options.documentKind = BelgeTur->Text().left(2);
        // With nothing chosen the index is -1, and the default of PremiumOptions stays in force.
        if (CBMaden->ItemIndex() >= 0) options.work = WorkKind(CBMaden->ItemIndex());
        options.employerKind = rdgIsVeren->ItemIndex();
        options.ownerIdentityNumber = AraciTCNO->Text();
        options.printsIdentityNumbers = cbTcKimlikBas->Checked();
    } else if (ChosenFile(*Ebildirge).isEmpty()) {
        RefuseQuietly(*Ebildirge, u"Dosya adını giriniz."_s);
    } else if (IsNameOfOtherFormat(ChosenFile(*Ebildirge), IsXmlFormat())) {
        // Tested after the empty name, which has no ending and would pass. The checks on sending
        // follow only when the name is acceptable.
        Refuse(*Ebildirge, IsXmlFormat() ? u"XML biçiminde dosya adı .xml ile bitmelidir."_s
                                         : u"Text biçiminde dosya adı .txt veya .xlsx ile bitmelidir."_s);
    } else if (CBSgkGonder->Checked() && !IsXmlFormat()) {
        Refuse(*CBSgkGonder, u"SGK'ya yalnız XML dosyası gönderilebilir. \"EBildirge Formatı\" için XML seçiniz."_s);
    } else if (CBSgkGonder->Checked() && !CheckRightWithMessage(InsertOperation)) {
        Abort();
    }
    options.month = IsDifference() ? ReadMonth(*fyil, *fay) : YearMonth(CompanyMonth::Current());
    // Panel1 is shown only for the Declaration program, so the tick is ignored in the other three.
    if (Panel1->Visible() && cbFarkGVDahil->Checked()) {
        options.addsDifferenceTaxes = true;
        options.firstDifference = ReadMonth(*farkBasYil, *farkBasAy);
        options.lastDifference = ReadMonth(*farkBitYil, *farkBitAy);
    }
    return options;
}

// --- The run ---

QString TKanun5510Madde80AylikPrimBilFrm::Selection(const PremiumOptions& options) {
    if (options.isDifference) {
        // Must come before the loop, which edits the conditions of the selection in place.
        FarkYilAyKisitAyar(options.month.year, options.month.month);
        // The selection requires a current month by the condition that its year isn't 0. An employee who has left since
        // has none, so the condition is changed to accept 0.
        constexpr int yearField = 34;
        // Ends at the first unused slot, or at RestrictionCount when all slots are taken.
        for (int i = 0; i < RestrictionCount && GetSelectInfo(i) != NoField; ++i) {
            // Only a condition that compares the year with "0" is changed. A year the user
            // entered, such as 2024, stays as it is.
            if (GetSelectInfo(i) != yearField || GetSelectInfoDetail(i) != u"0") continue;
            SetSelectTypeInfo(i, IsAtLeast);
            SetSelectInfoNot(i, true);
        }
    }
    // The query isn't opened here. It only serves to merge the form's conditions into the SQL,
    // whose text is then returned.
    TXQuery query(nullptr);
    query.SQL()->SetText(PremiumSelectionSql(options));
    SetWhereClause_NoSheet(query);
    return query.SQL()->Text();
}

void TKanun5510Madde80AylikPrimBilFrm::KanunNoRehClick(TObject*) { PickInto(*KanunNo, PremiumLawLookup()); }

void TKanun5510Madde80AylikPrimBilFrm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const PremiumOptions options = ChosenOptions();
    const QString selection = Selection(options);
    const QStringList notes = IsDifference() ? QStringList() : NotesOnCompaniesInOtherMonths(options.month, selection);

    const auto show = [this](const QString& text) { ShowStatus(*this, text); };
    // Runs however the method is left, so the status text is also cleared when the run ends with
    // an exception. Being declared before run, it acts after run has been destroyed.
    const auto clear = qScopeGuard([&] { show({}); });
    PremiumRun run(options, selection, show);
    IsPrintMode() ? Print(run, notes) : Declare(run, notes);
}

void TKanun5510Madde80AylikPrimBilFrm::Print(PremiumRun& run, QStringList notes) {
    const auto documents = run.Print();
    if (documents.empty())
        notes.append(
            u"Basılacak sigortalı bulunamadı. \"Genel Kısıt\" sayfasındaki belge türünü ve kanun numarasını "
            "kontrol ediniz."_s);
    // Shown before the documents, so that the user reads the warnings first. With no documents the
    // loop below does nothing.
    if (!notes.isEmpty()) ShowMessageBox(notes.join(u"\r\n"), InformationMessage);
    for (const auto& document : documents) document->Print(*this, run.IsSplitByCompany());
}

void TKanun5510Madde80AylikPrimBilFrm::Declare(PremiumRun& run, QStringList notes) {
    const std::vector<CompanyDeclaration> files = run.Declare();
    // The entered name is copied once, and writing and sending both get their path here, so they
    // agree on the file of each company.
    const auto pathOf = [&, entered = ChosenFile(*Ebildirge)](const CompanyDeclaration& file) {
        return run.IsSplitByCompany() ? FileOfCompany(entered, file.company) : entered;
    };
    // A separate loop ahead of the writing, so that the right is demanded for all companies before
    // the first file is written.
    if (CBSgkGonder->Checked())
        for (const CompanyDeclaration& file : files) DemandRightToWorkIn(file.company, InsertOperation);
    QStringList written;
    for (const CompanyDeclaration& file : files) {
        // Write returns the path to report, which for a spreadsheet is the one its writer gives
        // back.
        written.append(Write(file, pathOf(file)));
        if (!file.withUnclaimedRemission.isEmpty())
            notes.append(
                u"Şu personelin prim teşviki dosyaya yazılmadı, çünkü kartında Kanun No 00000 yazıyor "
                "(kartını 22 numaralı programda denetleyiniz): "_s +
                EmployeeListText(file.withUnclaimedRemission));
        if (!file.declaredAsWorkers.isEmpty())
            notes.append(
                u"Emekli ya da çırak olan şu personel dosyaya normal sigortalı olarak yazıldı, çünkü kartında "
                "Belge Türü 01 yazıyor (kartını 22 numaralı programda denetleyiniz): "_s +
                EmployeeListText(file.declaredAsWorkers));
        if (!file.withTooManyDays.isEmpty())
            notes.append(
                u"Şu personelin prim günleri ile eksik günlerinin toplamı, o ay işyerinde çalıştığı süreden "
                "fazla (puantajını denetleyiniz): "_s +
                EmployeeListText(file.withTooManyDays));
        if (file.hasOtherWorkplaces && IsXmlFormat())
            notes.append(
                u"Şirket kümülasyonu seçildiği için dosyadaki bütün sigortalılar %1 işyerinin SGK sicil "
                "numarasıyla yazıldı."_s.arg(file.company));
        if (file.hasOtherWorkplaces && CBSgkGonder->Checked())
            notes.append(
                u"Dosya SGK'ya gönderilmedi. Her işyerini kendi numarasıyla göndermek için \"Şirket "
                "Kümülasyonu Yapılacak\" kutusunun işaretini kaldırınız."_s);
    }
    // The outcome goes before the notes collected above. The list is empty only if the run gave no
    // files.
    notes.prepend(written.isEmpty() ? NobodyToDeclareText() : DeclarationDoneText(written));
    ShowMessageBox(notes.join(u"\r\n"), InformationMessage);
    // Sending starts after the message is closed. ChosenOptions admits it only for XML, where
    // Write returns the path unchanged, so pathOf still names the written file.
    if (!CBSgkGonder->Checked()) return;
    // A file that includes other workplaces is passed over, as the note above has told the user.
    for (const CompanyDeclaration& file : files)
        if (!file.hasOtherWorkplaces) SgkOnline::EBildirgeGonder(pathOf(file), file.company);
}

// Outside XML the ending of the path decides, not the filter picked in the dialog: "ocak.TXT" is
// written as text, and a name without an ending goes to the spreadsheet writer.
QString TKanun5510Madde80AylikPrimBilFrm::Write(const CompanyDeclaration& file, const QString& path) const {
    if (IsXmlFormat())
        DeclarationXml(file.data).Save(path);
    else if (path.endsWith(u".txt", Qt::CaseInsensitive))
        WriteDeclarationText(file.data, path);
    else
        return WriteDeclarationSpreadsheet(file.data, path, {cbBasliklar->Checked(), excelFileFormat_});
    return path;
}

#include "moc_kanun5510_madde80_aylik_prim_bil_frm.cpp"
