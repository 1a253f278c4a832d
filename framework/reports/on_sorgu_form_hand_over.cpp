// Passes the user's choices from the selection form to the report form.

#include <QDir>
#include <QScopedValueRollback>

#include "framework/controls/resource_images.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/form_status_line.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/rapor_form.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "platform/workbook/header_sections.h"

// Both menu items start the same report as RaporBtn1 and differ only in the workbook: true picks
// the classic one, false the other.
void TOnSorguForm::FormulaOne1Click(TObject*) { RunWithBook(true); }
void TOnSorguForm::SpreadSheet1Click(TObject*) { RunWithBook(false); }

// The choice travels in ThreadUsesClassicBook, so code that runs within the click of RaporBtn1 can
// read it without a parameter. The rollback restores the previous value on return and also when
// the click raises, so the choice lasts for this one run.
void TOnSorguForm::RunWithBook(bool classic) {
    // The menu items follow the state of the button: while it is disabled, neither of them starts
    // a run.
    if (!RaporBtn1->Enabled()) return;
    const QScopedValueRollback choice(ThreadUsesClassicBook, classic);
    RaporBtn1->Click();
}

// Hides the options for printers and files, because a browser can't use those of the server.
void TOnSorguForm::ApplyWebStylePrintOptions() {
    constexpr int pageCount = 2;
    EkranYazici->Button(pageCount)->Hide();
    for (TControl* control : std::initializer_list<TControl*>{AyarPanel, LandScape, DosyaPanel}) control->Hide();
    // With this parameter set, the user keeps the choice between the two workbooks. Otherwise the
    // non-classic one is fixed, and unlike in RunWithBook the value isn't rolled back.
    if (ReadPrgParamFlag(u"DERVO"_s, u"FORMULAONE"_s)) return;
    ThreadUsesClassicBook = false;
    for (TMenuItem* item : {FormulaOne1, SpreadSheet1}) item->SetVisible(false);
}

int TOnSorguForm::CopyCount() const { return int(TextToIntStrict(Kopya->Text())); }

// The report form is remembered by its handle and not by a pointer, because the user can close it
// at any time and a pointer would then dangle.
TRaporForm* TOnSorguForm::ActiveRaporForm() const { return ObjectOf<TRaporForm>(activeRaporForm_); }

// The new form has no owner, so the unique_ptr deletes it if MoveRaporYapi raises, as it does for
// a printed report whose number of copies can't be converted.
TRaporForm& TOnSorguForm::NewRaporForm() {
    std::unique_ptr<TRaporForm> report(CreateComponent<TRaporForm>(nullptr));
    MoveRaporYapi(*report);
    return *report.release();
}

// The choices must be handed over before ClearQueryState empties them. An invalid number of copies
// raises in HandOverOutputOptions, thus before the clearing, and the user can correct it without
// entering his restrictions again.
void TOnSorguForm::MoveRaporYapi(TRaporForm& ShForm) {
    activeRaporForm_ = HandleOf(&ShForm);
    ShForm.ReportUnqId = reportUnqId_;
    ShForm.ProgNo = ZelPrgNo();
    ShForm.SetModAndPrgNo(ZelMdlNo(), ZelPrgNo());
    ShForm.SetCaption(Caption());
    HandOverOutputOptions(ShForm);
    SetUpPrinter(ShForm);
    SetUpPage(ShForm);
    HandOverSelection(ShForm);
    // The form sets the restrictions of its own pages again for the next report, but not those that the user added. He
    // is told, since his next report would otherwise include more records than he expects.
    bool hadOwn = false;
    // This has to be found out before ClearQueryState, which removes the lines together with their
    // marks.
    for (int row = 0; row < KisitLB->Items()->Count(); ++row) hadOwn |= GetAddedByUser(row);
    if (hadOwn)
        TFormStatusLine::ShowNote(*this,
                                  u"Eklediğiniz kısıtlar yalnız son rapor içindi; yeni rapor için yeniden giriniz."_s);
    ClearQueryState();
    UpdateControlStates();

    CallDesktopEvent(FormActivated);
    ShForm.Show();
    if (ShForm.Yazici() || ShForm.isDownload()) {
        ShForm.SetIcon(ZelvarResourceObj().GetIcon(u"RaporYazici"_s));
        ShForm.SetWindowState(wsMinimized);
    }
    if (IsWebDesktopStyle()) ShForm.ShowWaitingDialog(ShForm.Caption(), u"Rapor Hazırlanıyor.."_s);
}

// The arrays in Data also have entries for unused lines, so the report needs the counts from the
// list boxes to know how many of them apply.
void TOnSorguForm::HandOverSelection(TRaporForm& report) const {
    constexpr TZDSType scaledKinds[] = {zdstMiktar,   zdstFiyat,    zdstTutar,       zdstKur,
                                        zdstDovTutar, zdstDovFiyat, zdstFirmaDovTut, zdstOran};
    report.Data = Data;
    report.SelectCount = KisitLB->Items()->Count();
    report.OrderCount = report.OrderSahaSay = std::min(OrderLB->Items()->Count(), SortLevelCount);
    // Without any subtotals a cumulative report would write all records into the same row.
    report.Kumule = KumDokCB->Checked() && (GetOrderSum(0) || GetOrderSum(1) || GetOrderSum(2));
    report.KirKaySay = KirKaySay->Checked();
    report.BaslikSaha = BaslikSaha->ItemIndex();
    report.SetRapForDataSiraNo(ReportIncKeyNo);
    int row = 0;
    // The order of scaledKinds is the order of the rows in ncOlcek, beginning with row 1:
    // zdstMiktar is read from row 1 and zdstOran from row 8. A change to one needs the same change
    // to the other.
    for (const TZDSType kind : scaledKinds) {
        const double scale = TextToFloat(ncOlcek->Cells(1, ++row));
        // A scale of 0 is passed on as 1, which leaves the numbers as they are.
        report.SetZDSOlcek(kind, scale == 0 ? 1 : scale);
    }
}

// A file name without a folder refers to the user's report folder.
QString TOnSorguForm::ChosenFile(const TCustomEdit& edit) const {
    const QString name = edit.Text().trimmed();
    // An edit that names just the report folder counts as empty. With the folder "/srv/rapor", the
    // text "/SRV/rapor/" gives no file, since the cleaned paths differ only in case.
    if (name.isEmpty() || QDir::cleanPath(name).compare(QDir::cleanPath(RapSvDir), Qt::CaseInsensitive) == 0) return {};
    // QDir::filePath leaves an absolute name unchanged and puts the folder before a relative one:
    // "a.pdf" becomes "/srv/rapor/a.pdf". Without a report folder, the home directory takes its
    // place.
    return QDir(RapSvDir.isEmpty() ? QDir::homePath() : RapSvDir).filePath(name);
}

void TOnSorguForm::HandOverOutputOptions(TRaporForm& report) const {
    // The index of the chosen button is used as the enum value, so the buttons must stay in the
    // order of TYaziciIslemi.
    report.YaziciIslemi = TYaziciIslemi(EkranYazici->ItemIndex());
    report.DosyaAck = report.DownloadReportFileName = Baslik->Text();
    report.Taslak = TaslakCB->Checked();
    // A hidden check box can still be checked, so its visibility is tested as well.
    report.SaklanmisTaslak = report.Taslak && cbSakTas->Visible() && cbSakTas->Checked();
    report.Perfore = int(ParseInt(Perfore->Text()).value_or(report.Perfore));
    // Only a printed report that isn't a draft needs a valid number. For the others, a text such
    // as "abc" counts as 1 copy instead of stopping the run.
    report.KopyaSayisi = report.Yazici() && !report.Taslak ? CopyCount() : int(ParseInt(Kopya->Text()).value_or(1));
    report.SignFiles = cbSignFiles->Enabled() && cbSignFiles->Checked();
    report.ExcelFileName = ChosenFile(*ExcelDosya);
    report.TextFileName = ChosenFile(*TextDosya);
    report.HTMLFileName = ChosenFile(*HTMLDosya);
    report.PdfFileName = ChosenFile(*PdfDosya);
    report.PdfPassWord = PdfPassWordEdit->Text();
}

void TOnSorguForm::SetUpPrinter(TRaporForm& report) const {
    report.RaporBook->SetPrintLandscape(LandScape->ItemIndex() == 1);
    // The dialog opens after the orientation was set, so the line above can't undo what the user
    // chooses in it.
    if (YaziciAyar->Checked()) report.RaporBook->FilePrintSetupDlg();
}

// The result is empty, the name alone, or the name with the data of the branch. If no branch
// record is found, the name still appears. SetUpPage counts the line breaks in this text to place
// the title.
QString TOnSorguForm::CompanyLines() const {
    constexpr int registryText = -5209;
    if (SirketAdi->ItemIndex() < 2) return SirketAdi->ItemIndex() == 1 ? StrSirkAdi.left(40) : QString();
    TXQuery branch(nullptr);
    if (!branch.RecSQL(Sql(u"SELECT * FROM TBLSUBELER WHERE %1", Raw{Session().WhereXValue()})))
        return StrSirkAdi.left(50);
    const auto text = [&](QStringView field) { return branch.FieldByName(field)->AsString(); };
    return StrSirkAdi.left(50) + u' ' + text(u"WEBADRESI").left(30) + u"\r\n"_s + GetTextById(registryText) +
           text(u"TICARETSICILINO") + u'/' + text(u"TICARETSICILIADRESI") + u"\r\n"_s;
}

void TOnSorguForm::SetUpPage(TRaporForm& report) const {
    IRaporBook& book = *report.RaporBook;
    book.SetPrintGridLines(false);
    book.SetPrintLeftMargin(0.5);
    book.SetPrintScaleFitToPage(true);
    book.SetPrintScaleFitVPages(30000);
    // The width is fitted to one page, while the very high limit for the vertical pages keeps a
    // long report from being shrunk.
    book.SetPrintScaleFitHPages(1);
    book.SetPrintTitles(u"A1:IV1"_s);
    book.SetShowZeroValues(!SifirBasma->Checked());
    report.UseWholeNumbers();

    const QString company = CompanyLines();
    const QString title = BaslikYaz->Checked() ? Baslik->Text() : QString();
    const QString stamp = TarihSaat->Checked() ? TRaporForm::HeaderTimeStamp() : QString();
    // The classic workbook takes one header string, in which &L, &C and &R begin the left, centre
    // and right part. The other workbook has a setter for each part.
    if (book.IsClassic()) {
        const auto section = [](QStringView code, const QString& text) {
            // Without the escaping, an "&" in the text would be read as a code: in "A&B", the "&B"
            // would switch to bold.
            return text.isEmpty() ? text : code.toString() + HeaderSections::EscapeCodes(text);
        };
        // The title starts below the company lines. If company has two line breaks, two lines with
        // a non-breaking space come first and the title stands in the third.
        const QString belowCompany = title.isEmpty() ? title : u"\u00A0\r\n"_s.repeated(company.count(u'\n')) + title;
        book.SetPrintHeader(section(u"&L", company) + section(u"&C", belowCompany) + section(u"&R", stamp));
    } else {
        book.SetPrintHeaderLeft(company);
        book.SetPrintHeaderCenter(title);
        book.SetPrintHeaderRight(stamp);
    }
    book.SetPrintFooter(SayfaNo->Checked() ? u"&R&P"_s : QString());
    // These are read back from the workbook, so they have to follow the setters above.
    report.PrintHeaderNS = book.PrintHeader();
    report.PrintFooterNS = book.PrintFooter();
}
