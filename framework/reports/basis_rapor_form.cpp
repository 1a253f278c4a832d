/*
 * Drives a report window from its creation, through the filling of its book, to the finished
 * result. DoCreate makes the book and ends with SetBitti(false), which disables the commands while
 * the report runs. SetBitti(true) then enables them, completes the columns and saves the result if
 * results are kept. In between, the report registers links, number kinds and divisors, which the
 * mouse, keyboard and formatting methods look up by cell or column. The classic book and the other
 * kind differ in units, number formats and commands, hence the many IsClassic checks.
 */
#include "framework/reports/basis_rapor_form.h"

#include "framework/controls/form_link.h"
#include "framework/forms/input_box.h"
#include "framework/controls/resource_images.h"
#include "framework/controls/wait_dialog.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/user_rights.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/chart_dll_caller.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/rapor_posta_form.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/report_library.h"
#include "framework/reports/zelvar_hint_window.h"
#include "platform/controls/standard.h"
#include "platform/controls/work_area.h"
#include "platform/runtime/clock.h"

#include "framework/reports/basis_rapor_form.form.inc"

namespace {

constexpr int DescriptionText = -1975, ResultNotSavedText = -6606;
constexpr int OemCharSet = 255, ArabicCharSet = 178, RussianCharSet = 204;
constexpr int Russian = 3, Azerbaijani = 4;
// A twip is 1/1440 inch, so 15 of them make a pixel at 96 pixels per inch.
constexpr int TwipsPerPixel = 15;
constexpr quint8 RunOperation = 4;

}  // namespace

int MaxColumnWidth = 17500;

// The array has no initializer of its own. A divisor of 1 leaves numbers unchanged until
// SetZDSOlcek sets another.
TBasisRaporForm::TBasisRaporForm(TComponent*) : TBasisZelForm(nullptr) { scales_.fill(1); }

// The hint window is shared and not owned by this form, so it has to be closed here or it could
// outlast the report.
TBasisRaporForm::~TBasisRaporForm() { TZelvarHintWindow::FreeAndNil(); }

void TBasisRaporForm::DoCreate() {
    // The book must exist before the steps below, since the font setup and SetBitti use it without
    // a null check.
    RaporBook = CreateRaporBook(this, ThreadUsesClassicBook);
    RaporBook->Control()->SetParent(Panel1);
    RaporBook->SetOnRaporBookDblClick([this](TObject*, int row, int col) { RunLink(row, col); });
    RaporBook->SetOnMouseMoveEvent([this](TObject*, TShiftState, int x, int y) { ShowLinkHint(x, y); });
    if (IsWebDesktopStyle()) {
        if (RaporBook->IsClassic()) RaporBook->SetAllowDesigner(false);
        SetMenu(nullptr);
    }
    SetZFDUygulanacak(false);
    SetDefaultRaporYapisi(RaporYapisi);
    if (!IsWebDesktopStyle()) FillWorkArea(*this);
    TBasisZelForm::DoCreate();
    SetEnableDbNavigationMenu(false);
    MakeItLocalizedFont();
    SetBitti(false);
}

void TBasisRaporForm::FormShow(TObject*) {
    KilitKontrol(true);
    // The window then spans -255 to -235 on both axes, which puts it outside the primary screen.
    if (IsFromRaporCalistir()) SetBounds(-255, -255, 20, 20);
    // On a terminal server every new row would send the window over the network again, so it starts minimized.
    if (Session().IsTerminalServer()) SetWindowState(wsMinimized);
    OnZelvarRaporAcilis(this);
}

void TBasisRaporForm::FormActivate(TObject*) {
    if (ProgNo != -1) Session().SetZelvar_Program(ProgNo);
}

QString TBasisRaporForm::GetComponentDisplayName(const TComponent& component) const {
    const QString name = TBasisZelForm::GetComponentDisplayName(component);
    return &component == this ? name + u'_' + ReportUnqId : name;
}

// Sheets count from 1. The number of sheets is read again in each round, so sheets that the work
// appends are visited too. Afterwards the sheet that was current is selected again.
void TBasisRaporForm::ForEachSheet(const std::function<void()>& work) {
    const int current = RaporBook->Sheet();
    for (int sheet = 1; sheet <= RaporBook->NumSheets(); ++sheet) {
        RaporBook->SetSheet(sheet);
        work();
    }
    RaporBook->SetSheet(current);
}

// --- State ---

void TBasisRaporForm::ShowStatus(const QString& text) { RaporStatus->SetSimpleText(text); }

// With false, this only switches the window to its running state. With true, it also finishes the
// report, in an order that matters: columns are swapped and user columns written before the result
// is saved, so the saved result contains both.
void TBasisRaporForm::SetBitti(bool Val) {
    const TBasisClass& session = Session();
    Bitti = Val;
    mnEPosta->SetVisible(session.EPosta_Uygulamasi() == u'E');
    mnPrepGraph->SetVisible(RaporBook->IsClassic());
    for (TMenuItem* item : mnRaporMain->Items()->Items()) item->SetEnabled(Val);
    tbRapor->SetVisible(Val);
    frmOlcek->SetVisible(!Val);
    if (!Val) return;
    waitDialog_.reset();
    // Runs after the loop that enables the menu items, so that the states set here are not
    // overwritten.
    OfferLibraryCommands();
    // A minimized window comes back if the report failed, or on a terminal server if the report
    // isn't being printed.
    if (WindowState() == wsMinimized && (Failed || (session.IsTerminalServer() && !Yazici()))) SetWindowState(wsNormal);
    if (session.RapLogYazilsin()) WriteInternalLog(u"RAPOR"_s, Caption());
    if (session.RightToLeft() && !NoSwapColumnPosition) KolonlariDegistir();
    if (!RaporBook->IsClassic()) RaporBook->EndUpdate();
    if (mnCustomColWizard->Visible() && !Failed) UserColumns->WriteResultsToRaporBook(*this);
    if (!Failed) SaveResultOrShowCommand();
    OnZelvarRaporKapanis(this);
}

// On the web desktop only yiYaz counts as printing. Elsewhere yiSayfaGoster counts too, because
// counting pages takes the same path as printing.
bool TBasisRaporForm::Yazici() const { return IsWebDesktopStyle() ? YaziciIslemi == yiYaz : YaziciIslemi != yiYazMa; }
bool TBasisRaporForm::isDownload() const { return IsWebDesktopStyle() && YaziciIslemi == yiDownload; }

QString TBasisRaporForm::HeaderTimeStamp() {
    return LocalizationConvert::DateToLocalStr(Today()) + u' ' + FormatDateTime(u"hh:nn"_s, Now());
}

void TBasisRaporForm::ShowWaitingDialog(const QString& Aheader, const QString& Amessage) {
    // The dialog stays open until SetBitti(true) resets it.
    if (YaziciIslemi == yiYaz || YaziciIslemi == yiDownload)
        waitDialog_.reset(TWaitDialog::ShowWaitDialog(Aheader, Amessage, false));
}

// --- Numbers and texts ---

TZDSType TBasisRaporForm::GetZDSKolon(int column) {
    // The cast turns a negative column into a huge number, so it fails the range check and gives
    // zdstNone, like a column beyond the end.
    return size_t(column) < columnKinds_.size() ? columnKinds_[size_t(column)] : zdstNone;
}

void TBasisRaporForm::SetZDSKolon(int column, TZDSType kind) {
    if (column < 0) return;
    // Setting column 5 in an empty list makes six entries, the first five of them zdstNone.
    if (size_t(column) >= columnKinds_.size()) columnKinds_.resize(size_t(column) + 1, zdstNone);
    columnKinds_[size_t(column)] = kind;
}

// A kind that is passed in takes precedence over the column's own. With a divisor of 1000, 12500
// becomes 12.5. A divisor of 0 gives 0 instead of a division by zero.
double TBasisRaporForm::ScaleNumber(double number, TZDSType kind, int column) {
    const double divisor = scales_.at(kind != zdstNone ? kind : GetZDSKolon(column));
    return divisor == 0 ? 0 : number / divisor;
}

// Uses the usual decimals if the user's own are not available, so that amounts keep their cents.
const TZDSVal& TBasisRaporForm::Decimals() {
    // Read at first use and then kept, so a later change of the user's decimals doesn't reach this
    // window.
    if (!decimals_) {
        decimals_ = GetControlZDSValues(this).value_or(DefaultDecimals);
        hidesZeroDecimals_ = GetControlZDSDecimalKind(this) != 0;
    }
    return *decimals_;
}

// The classic book keeps the format it is given. Otherwise a kind that is passed in is also
// remembered for the column, and later calls with zdstNone use it. Two decimals give "#,###,0.00".
QString TBasisRaporForm::GetNumberFormat(const QString& numberFormat, TZDSType kind, int column) {
    if (RaporBook->IsClassic()) return numberFormat;
    if (kind != zdstNone) SetZDSKolon(column, kind);
    const int decimals = Decimals().at(GetZDSKolon(column));
    return decimals > 0 ? u"#,###,0."_s + QString(decimals, u'0') : u"#,###,0"_s;
}

void TBasisRaporForm::ColZDS(int Col, TZDSType ZDSType, int Row) {
    if (ZDSType == zdstNone) return;
    // A single cell sets the column's kind only if the column has none yet, while a call for the
    // whole column replaces it.
    if (Row == WholeColumn || GetZDSKolon(Col) == zdstNone) SetZDSKolon(Col, ZDSType);
    const int decimals = Decimals().at(ZDSType);
    if (decimals <= 0) return;
    if (Row == WholeColumn)
        RaporBook->SetSelection(1, Col, RaporBook->MaxRow(), Col);
    else
        RaporBook->SetSelection(Row, Col, Row, Col);
    // Two decimals give "#,##0.00", or "#,##0.##" if zero decimals are hidden.
    RaporBook->SetNumberFormat(u"#,##0."_s + QString(decimals, hidesZeroDecimals_ ? u'#' : u'0'));
}

QString TBasisRaporForm::ToBookText(const QString& text) const {
    return RaporBook->DefaultFontCharSet() == OemCharSet ? TurkishToOemChars(text) : text;
}

void TBasisRaporForm::MakeItLocalizedFont() {
    if (!RaporBook->IsClassic()) return;
    const TBasisClass& session = Session();
    // The site's parameter comes first, then the culture, then the language; the first match
    // decides.
    if (ReadPrgParamFlag(u"RAPOR"_s, u"CHARSET"_s))
        RaporBook->SetDefaultFontCharSet(TextToInt(ReadPrgParamText(u"RAPOR"_s, u"CHARSET"_s)));
    else if (session.ZelvarCulture() == ncIran || session.ZelvarCulture() == ncEgypt)
        RaporBook->SetDefaultFontCharSet(ArabicCharSet);
    else if (session.Zelvar_Dil() == Russian)
        RaporBook->SetDefaultFontCharSet(RussianCharSet);
    else if (session.Zelvar_Dil() == Azerbaijani)
        RaporBook->SetDefaultFontName(u"ZelvarTahoma-AZ-Win7"_s);
}

// --- Rights and commands ---

bool TBasisRaporForm::DuzeltmeHakki() {
    // Without a program number, or with CheckRight off, there is nothing to check and editing is
    // allowed.
    return !CheckRight || ProgNo == -1 || CheckUserRight(ZelMdlNo(), ProgNo, EditOperation, 0, false, false, {});
}

// This only locks and never unlocks. The menu items and the icon are changed just in the first
// call; later calls repeat the locks on the book.
void TBasisRaporForm::KilitKontrol(bool IlkDefa) {
    if (DuzeltmeHakki()) return;
    RaporBook->SetAllowDesigner(false);
    RaporBook->SetAllowInCellEditing(false);
    RaporBook->SetAllowDelete(false);
    RaporBook->SetAllowEditHeaders(false);
    RaporBook->SetAllowFormulas(false);
    if (!IlkDefa) return;
    for (TMenuItem* item : {mnKes1, mnKopyala1, mnYaptr1}) item->SetEnabled(false);
    SetIcon(ZelvarResourceObj().GetIcon(u"RaporKilit"_s));
}

void TBasisRaporForm::DoClipboardCommand(ClipboardCommand Kind) {
    switch (Kind) {
        case ClipboardCommand::Cut:
            if (DuzeltmeHakki()) RaporBook->EditCut();
            return;
        case ClipboardCommand::Copy: return RaporBook->EditCopy();
        case ClipboardCommand::Paste:
            if (DuzeltmeHakki()) RaporBook->EditPaste();
            return;
        case ClipboardCommand::Undo: return TBasisZelForm::DoClipboardCommand(Kind);
    }
}

void TBasisRaporForm::KeyDown(quint16& key, TShiftState shift) {
    if (shift.ctrl && key == ' ') {
        key = Key::None;
        return RunLink(RaporBook->Row(), RaporBook->Col());
    }
    // Clearing the key also makes the next test fail, so Ctrl+P prints only for users with the
    // right to edit.
    if (shift.ctrl && (key == 'C' || key == 'V' || key == 'X' || key == 'P') && !DuzeltmeHakki()) key = Key::None;
    if (shift.ctrl && key == 'P') {
        key = Key::None;
        return PrintAction();
    }
    TBasisZelForm::KeyDown(key, shift);
}

void TBasisRaporForm::mnEPostaClick(TObject*) { RaporPostala(*this); }

// The report library stores reports under their id, so its commands are disabled for a report without one.
void TBasisRaporForm::OfferLibraryCommands() {
    const auto offer = [this](TMenuItem& item, const char* name) {
        item.SetVisible(HasReportCommand(name) && DuzeltmeHakki());
        item.SetEnabled(!ReportUnqId.isEmpty());
    };
    offer(*mnOzelSakla, "RaporSakla");
    offer(*mnOzelOku, "RaporOku");
    if (RaporBook->IsClassic()) offer(*mnTaslakAyar, "TaslakGoster");
}

void TBasisRaporForm::mnOzelOkuClick(TObject* Sender) {
    // Both library commands share this handler, and the sender decides between saving and reading.
    RunReportCommand(Sender == mnOzelSakla ? "RaporSakla" : "RaporOku", *this);
}

void TBasisRaporForm::mnTaslakAyarClick(TObject*) { RunReportCommand("TaslakGoster", *this); }

void TBasisRaporForm::tbPrepGraphClick(TObject*) { ChartDLLCaller::LoadChartFunction(RaporBook->Control()); }

// --- Links ---

void TBasisRaporForm::AddLink(int row, int col, std::unique_ptr<TZelFormLink> link) {
    // The link belongs to the sheet that is current now, and a second link for the same cell
    // replaces the first. The pointer must not be null, because LinkAt uses it unchecked.
    links_[{RaporBook->Sheet(), row, col}] = std::move(link);
}

TZelFormLink* TBasisRaporForm::LinkAt(int row, int col) const {
    const auto found = links_.find({RaporBook->Sheet(), row, col});
    return found != links_.end() && found->second->isValid() ? found->second.get() : nullptr;
}

void TBasisRaporForm::RunLink(int row, int col) {
    // The hint goes first, so that it doesn't stay above whatever the link opens.
    TZelvarHintWindow::FreeAndNil();
    if (TZelFormLink* link = LinkAt(row, col)) link->LinkExecute();
}

void TBasisRaporForm::ShowLinkHint(int x, int y) {
    // This runs at every mouse move, so reports without links leave early.
    if (links_.empty()) return;
    const bool classic = RaporBook->IsClassic();
    // The classic book expects twips: pixel 40 becomes 600. The other book takes pixels but counts
    // cells from 0 here, while links count from 1, so its cell (0, 2) is looked up as (1, 3).
    const int unit = classic ? TwipsPerPixel : 1, first = classic ? 0 : 1;
    int row = 0, col = 0;
    RaporBook->TwipsToRC(x * unit, y * unit, row, col);
    const TZelFormLink* link = LinkAt(row + first, col + first);
    if (link && !link->RaporHint.isEmpty())
        TZelvarHintWindow::Instance().ShowHintWindow(link->RaporHint, 100, 30);
    else
        TZelvarHintWindow::FreeAndNil();
}

void TBasisRaporForm::DoActivateApp(bool active) {
    if (!active) TZelvarHintWindow::FreeAndNil();
}

// --- Templates and kept results ---

void TBasisRaporForm::SetRapForDataSiraNo(int row) {
    constexpr int rightModule = 22, rightProgram = 92;
    // Set before HasTemplate is asked, since that call gets this form and can read the number from
    // it.
    templateRow_ = row;
    // The null check on UserColumns has to stay first, as the last condition calls it. SetBitti
    // later takes the visible menu item as the sign that there are user columns to write.
    const bool hasColumns =
        UserColumns && Session().ZelvarPrg() == npProf && !ReadPrgParamFlag(u"RAPOR"_s, u"OZELKOLONKAPAT"_s) &&
        CheckUserRight(rightModule, rightProgram, RunOperation, 0, false, false, {}) && UserColumns->HasTemplate(*this);
    mnCustomColWizard->SetVisible(hasColumns);
    // Removes the callback that an earlier template may have set.
    if (!hasColumns) return RaporBook->SetOnSetCellValue({});
    // The book passes the column before the row, whereas Validate takes the row first.
    RaporBook->SetOnSetCellValue([this](TObject*, int col, int cellRow, const QString& value) {
        UserColumns->Validate(*this, RaporBook->Sheet(), cellRow, col, value);
    });
}

void TBasisRaporForm::mnCustomColWizardClick(TObject*) { UserColumns->ShowWizard(*this); }

void TBasisRaporForm::SaveResultOrShowCommand() {
    const int kept = KeptResultCount();
    mnSonucuKaydet->SetVisible(kept == 0);
    // A null sender means saving without a question. A result that was itself loaded from a file
    // is not saved again.
    if (kept > 0 && !ReportFileLoading) mnSonucuKaydetClick(nullptr);
}

void TBasisRaporForm::mnSonucuKaydetClick(TObject* Sender) {
    const QString description =
        Sender ? ShowInputBox(this, {.Caption = GetTextById(DescriptionText), .initValue = DosyaAck}).ToText()
               : DosyaAck;
    // An empty description cancels only when the user was asked. An automatic save goes ahead with
    // an empty DosyaAck.
    if (Sender && description.isEmpty()) return;
    if (!SavedResults->SaveRapor(*this, description)) ShowMessageBox(GetTextById(ResultNotSavedText), ErrorMessage);
}

#include "moc_basis_rapor_form.cpp"
