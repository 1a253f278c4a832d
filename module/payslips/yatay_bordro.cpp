/*
 * Lets the user choose the columns, the period and the layout of the payroll register, then starts
 * the report with those choices. The same form serves two programs, and the program number read at
 * creation decides which period applies and which controls are enabled. The items of the list box
 * and YatayBrdAlanlar form one list in two halves, so adding, moving and loading columns change
 * both in step. The report button turns the controls into rules and a layout, checks the entered
 * period first and hands both to the report thread.
 */
#include "module/payslips/yatay_bordro.h"

#include "framework/foundation/messages.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/yatay_bor_thread.h"
#include "module/selection/leavers.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/payslips/yatay_bordro.form.inc"

namespace {

const ProgramForm<TYatay_bordro> registration;

enum Caption { SskNumber = 244, EmployeeNumber = 580, OnlyWithLines = 1674, OnlyWithDifferences = 1675 };

const TDataSet& Sirket() { return *MirMainForm->xqPerGenel; }

}  // namespace

void TYatay_bordro::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    // This comes before the code below, because IsDifference() depends on Pno and decides
    // captions, enabled controls and ticks.
    Pno = PayrollSession().Zelvar_Program();
    // The order counts: RaporBtn1Click takes every index other than 0 as a request for the SSK
    // number.
    for (const int caption : {EmployeeNumber, SskNumber}) eksorgu->Items()->Add(PayrollText(caption));
    eksorgu->SetItemIndex(0);
    LandScape->SetItemIndex(1);
    for (TControl* control : std::initializer_list<TControl*>{f_yil, f_ay, cbFarkNormalGunden})
        control->SetEnabled(IsDifference());
    ayici->SetEnabled(!IsDifference());
    CBZeroPuantajBas->SetCaption(PayrollText(IsDifference() ? OnlyWithDifferences : OnlyWithLines));
    for (const RegisterColumn& column : RegisterColumns())
        AddColumn(column.AlanTip,
                  column.isTickedByDefault && (column.AlanTip != tOzelGidInd || TopAgiRate(Sirket()) != 0));
}

void TYatay_bordro::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk::FormShow(Sender);
    const CompanyMonth month = CompanyMonth::Current(Sirket());
    Baslik->SetText(u"%1/%2 ÜCRET BORDROSU"_s.arg(month.month).arg(month.year));
}

void TYatay_bordro::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    // Puts back the number read at creation, so the session names this form's program again after
    // another form has changed it.
    PayrollSession().SetZelvar_Program(Pno);
}

// --- The columns ---

void TYatay_bordro::AddColumn(TYatayBrdAlanTip kind, bool ticked) {
    // The kind itself is the index into RegisterColumns(), so the order of that table must follow
    // the enum. Both additions go to the end, which gives the item and the kind the same index.
    cblbAlanlar->SetChecked(cblbAlanlar->Items()->Add(PayrollText(RegisterColumns()[kind].textId)), ticked);
    YatayBrdAlanlar.push_back(kind);
}

void TYatay_bordro::MoveColumn(int from, int to) {
    // An index of -1 means that no item is selected, and Ctrl with an arrow key at either end of
    // the list gives a target outside it. Nothing moves then.
    if (from < 0 || to < 0 || to >= int(YatayBrdAlanlar.size())) return;
    const TYatayBrdAlanTip kind = YatayBrdAlanlar[size_t(from)];
    YatayBrdAlanlar.erase(YatayBrdAlanlar.begin() + from);
    // The target counts after the removal, so it is the final index: moving A in A B C D from 0 to
    // 2 leaves B C D and then gives B C A D.
    YatayBrdAlanlar.insert(YatayBrdAlanlar.begin() + to, kind);
    cblbAlanlar->MoveItem(from, to);
}

void TYatay_bordro::cblbAlanlarDragOver(TObject*, TObject* Source, int, int, bool& Accept) {
    Accept = Source == cblbAlanlar;
}

void TYatay_bordro::cblbAlanlarDragDrop(TObject*, TObject*, int X, int Y) {
    const int target = cblbAlanlar->ItemAtPos(X, Y);
    // A drop below the last item hits no item, so the column goes to the end.
    MoveColumn(cblbAlanlar->ItemIndex(), target < 0 ? int(YatayBrdAlanlar.size()) - 1 : target);
}

void TYatay_bordro::cblbAlanlarKeyDown(TObject*, quint16& Key, TShiftState Shift) {
    if (!Shift.ctrl || (Key != Key::Up && Key != Key::Down)) return;
    MoveColumn(cblbAlanlar->ItemIndex(), cblbAlanlar->ItemIndex() + (Key == Key::Up ? -1 : 1));
    // Clearing the key marks it as handled, which stops the list box from also moving its
    // selection.
    Key = 0;
}

void TYatay_bordro::btnHepsiClick(TObject*) { cblbAlanlar->CheckAll(true); }
void TYatay_bordro::BitBtn2Click(TObject*) { cblbAlanlar->CheckAll(false); }

// Templates store the texts of controls, so the columns are written to a memo: for each its text number and its tick,
// such as "1616 1".
void TYatay_bordro::btnOkuClick(TObject* Sender) {
    TStrings& lines = *memoData->Lines();
    lines.Clear();
    // The memo is filled before the inherited handler runs, so that it holds the current columns
    // when the controls' texts are stored.
    for (int i = 0; const TYatayBrdAlanTip kind : YatayBrdAlanlar)
        lines.Add(u"%1 %2"_s.arg(RegisterColumns()[kind].textId).arg(int(cblbAlanlar->Checked(i++))));
    TZuvuOnSorguFormEk::btnOkuClick(Sender);
    // Other senders needed only the filled memo. After reading, the list is rebuilt from it; if
    // the memo wasn't changed, that gives the same columns again.
    if (Sender != btnOku) return;
    cblbAlanlar->Items()->Clear();
    YatayBrdAlanlar.clear();
    for (int i = 0; i < lines.Count(); ++i) {
        const QString line = lines[i];
        // In "1616 1" the part before the first space finds the column and the rest gives the
        // tick. A line without a second part adds an unticked column.
        AddColumn(AlanTipOfTextId(line.section(u' ', 0, 0).toInt()), line.section(u' ', 1).startsWith(u'1'));
    }
}

// --- The report ---

int TYatay_bordro::NumberIn(TZelEdit& edit, int least, int most, const QString& refusal) {
    // Text that isn't a number becomes 0, which lies below both lower limits in use and so gets
    // the same refusal.
    const int number = edit.Text().toInt();
    if (number < least || number > most) {
        // The page with the field is opened first, since the user may be on another one when the
        // refusal points to the field.
        OnSorguPCont->SetActivePage(genel_kisit);
        Refuse(edit, refusal);
    }
    return number;
}

void TYatay_bordro::RaporBtn1Click(TObject* Sender) {
    RegisterRules rules{.current = CompanyMonth::Current(Sirket()),
                        .Fark = IsDifference(),
                        .showsSskNumber = eksorgu->ItemIndex() != 0,
                        .Ayicitop = ayici->Checked() && !IsDifference(),
                        .saat2gun = saatgun->Checked(),
                        .TabanHesapla = TabanHesapla->Checked(),
                        .FGunNormBordrodan = cbFarkNormalGunden->Checked(),
                        .FFarkHesapBas = CBZeroPuantajBas->Checked()};
    // The values in braces are evaluated from left to right, so a wrong year is refused before a
    // wrong month. Both checks come before the inherited handler.
    rules.period = !rules.Fark ? rules.current
                               : YearMonth{NumberIn(*f_yil, 1900, 2079, u"Fark yılını giriniz."_s),
                                           NumberIn(*f_ay, 1, 12, u"Fark ayını 1 ile 12 arasında giriniz."_s)};
    RegisterLayout layout{.kumuleSir = sirkum->Checked(),
                          .FSirKumBaslikBilgisiYaz = CBSirKumBaslikYaz->Checked(),
                          .SatirAtla = SatirAtla->Checked(),
                          .KisiSayDok = kisisay->Checked(),
                          .MuhtasarBilgileriBasilsin = cbMuhtasarBilgileri->Checked()};
    // The counter is raised in the first operand of the condition, so it advances for unticked
    // columns as well and stays in step with the items.
    for (int i = 0; const TYatayBrdAlanTip kind : YatayBrdAlanlar)
        if (cblbAlanlar->Checked(i++) && (kind != tMeslegi || IsVersionAtLeast5012()))
            layout.SeciliAlanlar.push_back(kind);

    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    if (rules.Fark) {
        FarkYilAyKisitAyar(rules.period.year, rules.period.month);
        IncludeLeavers(*this);
    }
    RunReport<TYatayBorThread>(rules, std::move(layout));
}

#include "moc_yatay_bordro.cpp"
