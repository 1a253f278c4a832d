/*
 * Runs the window for payslips and their summaries, and turns its controls into one
 * PayslipOptions. The program number decides between payslips and summaries, normal and difference
 * payroll; FormCreate adapts the window to it, and basimtipClick adapts it again to each chosen
 * format. Options reads most ticks without asking whether their boxes are enabled, so a box that
 * doesn't apply has to be unticked, as EnableBox does. RaporBtn1Click checks all input first and
 * then starts the report thread or, for a caller without a screen, collects HTML directly.
 */
#include "module/payslips/bordro_zarfi.h"

#include <QFile>
#include <QStringDecoder>

#include "platform/controls/dialogs.h"
#include "platform/controls/check_box.h"
#include "framework/foundation/messages.h"
#include "framework/data/sql.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/bord_zarfi_obj.h"
#include "module/payslips/bordro_zarfi_thread.h"
#include "module/selection/leavers.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "platform/services/folders.h"
#include "platform/services/settings_registry.h"
#include "platform/services/text_file.h"

#include "module/payslips/bordro_zarfi.form.inc"

namespace {

const ProgramForm<TBordroZarfi> registration;

using enum PayslipFormat;

const QString FooterKey = u"\\Software\\Zelvar\\3.0\\Mirvalen\\FormInfo\\BrdDipnot"_s;
const QString FooterValue = u"DipNotPath"_s;

const TDataSet& Sirket() { return *MirMainForm->xqPerGenel; }

void ShowControls(std::initializer_list<TControl*> controls, bool visible) {
    for (TControl* control : controls) control->SetVisible(visible);
}
void Enable(std::initializer_list<TControl*> controls, bool enabled) {
    for (TControl* control : controls) control->SetEnabled(enabled);
}
// Enables or disables a check box. A disabled one is also unticked.
void EnableBox(TCheckBox& box, bool enabled) {
    box.SetEnabled(enabled);
    if (!enabled) box.SetChecked(false);
}

// Falls back to DipNot.txt in the program folder if the key or the value is missing. A stored
// empty path is returned as it is.
QString ReadFooterPath() {
    const auto key = RegistryKey::Open(RegistryRoot::User, FooterKey);
    return key && key->Has(FooterValue) ? key->ReadText(FooterValue) : Session().Prog_Dir() + u"DipNot.txt"_s;
}

// Decodes the bytes as UTF-8 and keeps the result only if there was no error. In the Turkish code
// page, for example, "Ş" is the byte DE, which is invalid UTF-8 before a plain letter, so the
// first reading is used.
QString ReadFooter(const QString& path) {
    try {
        // Today's editors write UTF-8; an older file is in the Turkish code page.
        const QString text = ReadTextFile(path);
        QFile file(path);
        // Stateless, so a character cut off at the end of the file counts as an error at once and
        // isn't kept for a next block.
        QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
        const QString modern = file.open(QIODevice::ReadOnly) ? QString(utf8(file.readAll())) : text;
        return utf8.hasError() ? text : modern;
    } catch (const Exception&) {
        return {};  // most companies have no footer file
    }
}

// Stores the option for the suite's own designs, which read it there. The payslip run uses its own option instead,
// since all clerks share this row.
void StoreBatchFlag(bool asOnePdf) {
    // A missing row counts as "H", so it is inserted only when the option is first switched on. An
    // unchanged flag causes no write.
    const QString flag = asOnePdf ? u"E"_s : u"H"_s;
    const auto stored = ReadText(u"SELECT PDF FROM DIZAYNMOD"_s);
    if (stored.value_or(u"H"_s) == flag) return;
    ExecuteSql(Sql(stored ? u"UPDATE DIZAYNMOD SET PDF=%1" : u"INSERT INTO DIZAYNMOD (PDF) VALUES (%1)", flag));
}

}  // namespace

// The list entries must be in the order of PayslipFormat, because the position is converted
// directly.
PayslipFormat TBordroZarfi::Format() const { return PayslipFormat(basimtip->ItemIndex()); }

bool TBordroZarfi::MayAddParts() const {
    if (Kind().Fark()) return false;
    // For an own design the database isn't asked. For the other formats, one company with KACAYICI
    // above 0 is enough.
    return Format() == OwnDesign || HasRow(u"SELECT ISYERI FROM SIRKET WHERE KACAYICI > 0"_s);
}

void TBordroZarfi::FormCreate(TObject* Sender) {
    constexpr int commonTexts = 255;
    TZuvuOnSorguFormEk::FormCreate(Sender);
    // Kind() builds its answer from PNo, so this must come before the first call of it below.
    PNo = PayrollSession().Zelvar_Program();
    const bool difference = Kind().Fark(), summaries = Kind().HasOnlySummaries();
    SetCaption(PayrollText(summaries ? 91 : 89));
    Baslik->SetText(Caption());
    basimtip->Items()->Append({PayrollText(1714), GetTextById(2565, commonTexts), PayrollText(1715), PayrollText(1716),
                               PayrollText(1717), GetTextById(1962, commonTexts)});
    // Added last, so the positions of the other formats are the same whether it is there or not.
    if (IsVersionAtLeast5010() && !difference) basimtip->Items()->Add(u"Özel Dizayn Basım"_s);
    basimtip->Button(int(Mail))->SetEnabled(!summaries && IsApprovedVersionAtLeast(4, 0, 8));
    basimtip->SetItemIndex(0);

    Enable({icmalbas, chbUnvanOnce}, !summaries);
    topal->SetEnabled(summaries);
    Enable({f_yil, f_ay}, difference);
    cbFarkNormalGunden->SetVisible(difference);
    ShowControls({cbGircikTarBas, cbBunyeGirTarBas, cbKisiselEPosta}, !summaries);
    CBZeroPuantajBas->SetCaption(PayrollText(difference ? 1675 : 1674));
    if (summaries) neAy_L->SetCaption(PayrollText(14607));
    EDT_FooterPath->SetText(ReadFooterPath());
    const CompanyMonth month = CompanyMonth::Current(Sirket());
    // These two must be set before basimtipClick runs at the end, as it copies them into the month
    // fields.
    IlkSimdikiYil = month.year;
    IlkSimdikiAy = month.month;
    SimdikiAyIci = Count(Sirket(), u"AYICI");
    const QString name = GetMonthName(month.month);
    NEEpostaBaslik->SetText(name.isEmpty() ? u"Bordro Zarfı"_s
                                           : u"%1 Yılı %2 Ayı Bordro Zarfı"_s.arg(QString::number(month.year), name));
    basimtipClick(nullptr);
}

void TBordroZarfi::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    // One class serves several programs, and the session holds a single program number, so the
    // window puts its own back whenever it becomes active.
    PayrollSession().SetZelvar_Program(PNo);
    EnableBox(*ayici, MayAddParts());
}

void TBordroZarfi::basimtipClick(TObject*) {
    const PayslipFormat format = Format();
    // Indexed by the format, so PrePrinted to A4 must stay the first values of the enumeration.
    // For other formats Perfore keeps its number.
    constexpr int linesOfPage[] = {36, 33, 66};
    if (format >= PrePrinted && format <= A4) Perfore->SetText(QString::number(linesOfPage[int(format)]));
    EkranYazici->SetEnabled(format <= A4);

    const bool isOwnDesign = format == OwnDesign;
    ShowControls({neAy_L, neAy, neYil, cbAvansBordro}, isOwnDesign);
    // Only payslips in an own design can span several months. Options reads the last month under
    // the same condition.
    ShowControls({neBitAy_L, neBitAy, neBitYil}, isOwnDesign && !Kind().HasOnlySummaries());
    // Sets the months even while they are hidden. When a template is opened, only a month that the window has proposed
    // is replaced by the current one.
    SetFirstYear(IlkSimdikiYil);
    SetFirstMonth(IlkSimdikiAy);
    cbAvansBordroClick(nullptr);

    EnableBox(*ayici, MayAddParts());
    EnableBox(*icmalbas, format != Mail && !Kind().HasOnlySummaries());
    EnableBox(*cbTopluBasim, format == Design || isOwnDesign);
    Enable({NEEpostaBaslik, cbKisiselEPosta}, format == Mail);
    // Ticked anew each time Mail is chosen, and cleared for the other formats.
    cbKisiselEPosta->SetChecked(format == Mail);
    for (TCheckBox* box : {TabanHesap, DovBas, cbGircikTarBas}) EnableBox(*box, format == A4);
    Enable({EDT_FooterPath, BTN_SearchPath}, format == A4);
    // These two handlers derive further controls from the ticks, so they run after the boxes have
    // been set.
    cbGircikTarBasClick(nullptr);
    DovBasClick(nullptr);
}

void TBordroZarfi::DovBasClick(TObject*) {
    Enable({DovTip, DOVIZ_REHBER, Kur}, DovBas->Checked());
    if (!DovBas->Checked()) DovTip->SetText(u"0"_s);
}

void TBordroZarfi::cbAvansBordroClick(TObject*) {
    ShowControls({lbKesinti, neKesinti, rehKesinti}, Format() == OwnDesign && cbAvansBordro->Checked());
}

void TBordroZarfi::cbGircikTarBasClick(TObject*) { EnableBox(*cbBunyeGirTarBas, cbGircikTarBas->Checked()); }

void TBordroZarfi::BTN_SearchPathClick(TObject* Sender) {
    TOpenDialog dialog;
    dialog.Filter = PayrollText(1503);
    dialog.Title = PayrollText(1504);
    dialog.DefaultExt = u"txt"_s;
    if (!dialog.Execute()) return;
    EDT_FooterPath->SetText(dialog.FileName);
    // Called by hand, because a path from the dialog must be stored just like one typed into the
    // field.
    EDT_FooterPathExit(Sender);
}

void TBordroZarfi::EDT_FooterPathExit(TObject*) {
    RegistryKey::Create(RegistryRoot::User, FooterKey).WriteText(FooterValue, EDT_FooterPath->Text());
}

// --- The months ---

int TBordroZarfi::FirstYear() const { return neYil->AsInteger(); }
int TBordroZarfi::FirstMonth() const { return neAy->AsInteger(); }
int TBordroZarfi::LastYear() const { return neBitYil->AsInteger(); }
int TBordroZarfi::LastMonth() const { return neBitAy->AsInteger(); }
// Because the last year follows, a caller who wants several months must set the first month and
// year before the last ones. In the other order, the end of the range is overwritten.
void TBordroZarfi::SetFirstYear(int year) {
    neYil->SetText(QString::number(year));
    SetLastYear(year);
}
void TBordroZarfi::SetFirstMonth(int month) {
    neAy->SetText(QString::number(month));
    SetLastMonth(month);
}
void TBordroZarfi::SetLastYear(int year) { neBitYil->SetText(QString::number(year)); }
void TBordroZarfi::SetLastMonth(int month) { neBitAy->SetText(QString::number(month)); }

// --- The run ---

void TBordroZarfi::RefuseOption(TZelEdit& edit, const QString& reason) {
    // The page with the field has to be shown first, since Refuse doesn't return.
    OnSorguPCont->SetActivePage(genel_kisit);
    Refuse(edit, reason);
}

// The limits themselves are allowed. A two-digit year such as 25 is refused, and if both fields
// are wrong, the year is reported.
YearMonth TBordroZarfi::MonthIn(TZelEdit& year, TZelEdit& month) {
    if (year.AsInteger() < 1900 || year.AsInteger() > 2079) RefuseOption(year, u"Yılı dört rakamla giriniz."_s);
    if (month.AsInteger() < 1 || month.AsInteger() > 12) RefuseOption(month, u"Ayı 1 ile 12 arasında giriniz."_s);
    return {year.AsInteger(), month.AsInteger()};
}

// Collects the options and refuses contradictory input. A refusal leaves the method, so the caller
// gets a complete set or none.
PayslipOptions TBordroZarfi::Options() {
    PayslipOptions o{.prgno = PNo,
                     .Basimtip = Format(),
                     .current = CompanyMonth::Current(Sirket()),
                     .kumuleSir = sirkum->Checked(),
                     .Ayicitop = ayici->Checked() && !Kind().Fark(),
                     .Saatgun = saatgun->Checked(),
                     .icmal = icmalbas->Checked(),
                     .x_toplamal = topal->Checked(),
                     .NetUcretYaz = NetUcret->Checked(),
                     .TabanHesapla = TabanHesap->Checked(),
                     .UnvOnce = chbUnvanOnce->Checked(),
                     .FGunNormBordrodan = cbFarkNormalGunden->Checked(),
                     .FFarkHesapBas = CBZeroPuantajBas->Checked(),
                     .FGirCikBas = cbGircikTarBas->Checked(),
                     .FBunyeGirTarBas = cbBunyeGirTarBas->Checked(),
                     .FKisiselEPosta = cbKisiselEPosta->Checked(),
                     .asOnePdf = cbTopluBasim->Checked(),
                     .isAdvance = Format() == OwnDesign && cbAvansBordro->Checked(),
                     .epostaBaslik = NEEpostaBaslik->Text()};
    const bool isOwnDesign = o.Basimtip == OwnDesign;
    // A difference payroll has month fields of its own. The other two are read for an own design
    // or a caller without a screen; otherwise the open month counts, whatever the hidden fields
    // contain.
    o.first = o.last = o.Fark()                   ? MonthIn(*f_yil, *f_ay)
                       : isOwnDesign || ZOXExists ? MonthIn(*neYil, *neAy)
                                                  : o.current;
    if (isOwnDesign && !o.HasOnlySummaries()) o.last = MonthIn(*neBitYil, *neBitAy);
    // Points to the field that is wrong: for 2026/3 to 2025/12 it is the year, for 2025/12 to
    // 2025/3 the month.
    if (o.last < o.first)
        RefuseOption(o.last.year < o.first.year ? *neYil : *neAy, u"Başlangıç ayı bitiş ayından sonra olamaz."_s);
    // An advance needs its deduction number, except when the parts of the month closed earlier are
    // included. A number above 0 is used in both cases.
    if (o.isAdvance && neKesinti->AsInteger() > 0)
        o.FAvansBordroKesintiNo = neKesinti->AsInteger();
    else if (o.isAdvance && !o.Ayicitop)
        RefuseOption(*neKesinti, u"Avansın kesinti numarasını giriniz."_s);
    if (DovBas->Checked()) {
        o.currency = int(DovTip->AsInteger());
        o.DovKur = Kur->AsFloat();
        o.DovIsim = ReadText(Sql(u"Select isim From %1 where sira=%2", Raw(GetCrossDBTableName(u"ZELVAR"_s, u"KUR"_s)),
                                 o.currency))
                        .value_or(QString());
    }
    // The text itself goes into the options, so the run doesn't depend on the file any more.
    if (o.Basimtip == A4) o.DipNotFileContent = ReadFooter(EDT_FooterPath->Text());
    return o;
}

void TBordroZarfi::RaporBtn1Click(TObject* Sender) {
    // A scheduled run would save the report's sheet, which contains no payslips or only text for a line printer.
    if (IsFromRaporCalistir() && !ZOXExists)
        RaiseWarning(
            u"Bordro zarfı ve icmal zarfı zamanlanmış görevle alınamaz. Raporlar menüsünden kendiniz alınız."_s);
    // Has to come before anything is stored or started, because it may refuse the input.
    const PayslipOptions options = Options();
    std::unique_ptr<TMirBasimObj> mail;
    if (options.Basimtip == Mail && !ZOXExists) {
        mail = std::make_unique<TMirBasimObj>(options);
        // Leaves before the flag is stored and the selection is touched, so giving up here changes
        // neither.
        if (!mail->Prepare()) return;
    }
    StoreBatchFlag(options.asOnePdf);
    if (ZOXExists) GirCikKisitAt = false;
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // Only the first month is compared: a run that begins in the open month keeps its selection as
    // it is.
    if (options.first != options.current) {
        FarkYilAyKisitAyar(options.first.year, options.first.month);
        IncludeLeavers(*this);
    }
    // No mail object is lost here, since one is created only when ZOXExists is false.
    if (ZOXExists) return RunForCaller(options);
    RunReport<TBordroZarfiThread>(options, std::move(mail));
}

// Works without a thread, so the output is complete when OnReportEnd is called. It is emptied
// first, or a second run would add to the pages of the previous one. If no payslip is found, it
// stays empty, and OnReportEnd is called all the same.
void TBordroZarfi::RunForCaller(const PayslipOptions& options) {
    ZikOpenXOutput.clear();
    TBordZarfiObj(options, *this).InternalExecute([&](const Payslip& slip) {
        ZikOpenXOutput += PayslipDesign(slip, options).ToHtml();
        return true;
    });
    OnReportEnd(this);
}

#include "moc_bordro_zarfi.cpp"
