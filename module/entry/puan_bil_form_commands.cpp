// Menu commands that are needed less often: restricting the employees, the clerk's own view, the private pension.

#include <QScopedValueRollback>

#include "framework/controls/key_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/payroll_settings.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/entry/frm_donemsel_katki_atama.h"
#include "module/entry/puan_bil_form.h"
#include "module/records/frm_sicil_kisit.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"
#include "platform/services/settings_registry.h"

namespace {

// Stored beside the sizes in the same registry key, so no size may have this name.
const QString ViewIsOn = u"KisisellestirilmisGorunum"_s;

RegistryKey LayoutKey() {
    return RegistryKey::Create(RegistryRoot::User,
                               uR"(Software\Zelvar\9.0\Mirvalen\FormInfo\301.24_TPuanBilForm_FormLayout)"_s);
}

}  // namespace

// Also called directly by FormCreate, so the items are right before the menu is first opened.
void TPuanBilForm::ekislemPopup(TObject*) {
    const CompanyMonth month = CompanyMonth::Current(Sirket());
    const bool may = RunningProgramMay(ChangeKind::Insert, month.year, month.month);
    // Only a line in the Edit state blocks the two commands below; any other state lets them
    // through.
    const bool isStored = Puantaj_kyk->State() != TDataSetState::Edit;
    for (TMenuItem* grossUp : {NettenBrute, TmKazanYardmBrtletirme1, miNetSarkanTutarBrut}) grossUp->SetEnabled(may);
    ozelSigBrt->SetEnabled(may && isStored);
    mn_Hesapla->SetEnabled(may && isStored);
    ZorunluBireyselEmeklilikAtama1->SetEnabled(may);
}

// --- Showing only some employees ---

QString TPuanBilForm::EmployeeMonthsSql() const {
    // Without a restriction the query covers the whole month. The restriction text brings its own
    // leading AND and is therefore inserted raw.
    const QString all = u"Select * from SICILAYEKR Where "_s + OfMonth();
    if (SicKisitStr.isEmpty()) return all;
    return Sql(u"%1 AND SICILNO in ( select SICILNO from SICIL where ISYERI = %2%3)", Raw(all), CurrentCompany(),
               Raw(SicKisitStr));
}

// Leaving the picker with anything but OK removes the restriction and shows all employees again.
void TPuanBilForm::mn_SicilKisitClick(TObject*) {
    SaveChanges();
    const std::unique_ptr<TFrmSicilKisit> picker(CreateComponent<TFrmSicilKisit>(this, -1, -1));
    SicKisitStr = picker->ShowModal() == mrOk ? picker->SicilKisitStr() : QString();
    // Tested before the query is reopened, so a restriction that fits nobody never empties the
    // form.
    if (!SicKisitStr.isEmpty() && !HasRow(EmployeeMonthsSql())) {
        SicKisitStr.clear();
        ShowMessageBox(u"Bu ay seçtiğiniz kısıta uyan personel yok. Kısıt kaldırıldı, bütün personel gösteriliyor."_s,
                       InformationMessage);
    }
    // The key has to be read before the query closes, since the row is gone afterwards.
    const std::vector<Variant> shown = EmployeeKey();
    const bool stays = HasRow(Sql(u"%1 AND SICILNO = %2", Raw(EmployeeMonthsSql()), SicilNo()));
    {
        // Holds the flag at false while the query reopens and restores its former value at the end
        // of the block.
        const QScopedValueRollback waits(sicilayChanged_, false);
        Qu_SicilAy->Close();
        Qu_SicilAy->SQL()->SetText(EmployeeMonthsSql());
        Qu_SicilAy->Open();
    }
    // Must follow the block, whose end would overwrite it. It makes the form show the employee
    // again even if the row is the same.
    sicilayChanged_ = true;
    // The search runs only if the shown employee meets the restriction; otherwise the first one is
    // shown.
    if (!stays || !Qu_SicilAy->FindKey(shown)) FormReady(this);
    SicNo->SetFocus();
}

// --- The clerk's own sizes of window and columns ---

std::vector<TPuanBilForm::ViewSize> TPuanBilForm::ViewSizes() {
    // plainSizes_ is matched with this list by position, so the order and number of entries must
    // not change while the clerk's view is on.
    std::vector<ViewSize> sizes = {
        {u"FormWidth"_s, 1063, [this] { return Width(); }, [this](int size) { SetWidth(size); }},
        {u"FormHeight"_s, 442, [this] { return Height(); }, [this](int size) { SetHeight(size); }}};
    // The grid's name is the prefix of its registry names: "Kazanc" gives KazancGridWidth and
    // KazancSiraNoWidth. Renaming one loses the size that a clerk has stored.
    const auto addGrid = [&](const QString& name, TZelvarGrid* grid, int width, int numberWidth) {
        const auto addColumn = [&](const QString& column, int place, int defaultSize) {
            // A grid with fewer columns gets no entry for the missing ones, so the length of the
            // list depends on the column counts.
            if (place < grid->ColCount())
                sizes.push_back({name + column + u"Width"_s, defaultSize, [=] { return grid->ColWidths(place); },
                                 [=](int size) { grid->SetColWidths(place, size); }});
        };
        // The accessors are called after this function has returned, so they copy the grid pointer
        // instead of referring to it.
        sizes.push_back(
            {name + u"GridWidth"_s, width, [=] { return grid->Width(); }, [=](int size) { grid->SetWidth(size); }});
        addColumn(u"SiraNo"_s, 1, numberWidth);
        addColumn(u"KYKMadi"_s, 2, 60);
        addColumn(u"Tutar"_s, 4, 90);
        addColumn(u"Neti"_s, 5, 64);
    };
    addGrid(u"Kazanc"_s, KazancGrid, 355, 70);
    addGrid(u"Yardim"_s, YardimGrid, 354, 60);
    addGrid(u"Kesinti"_s, KesintiGrid, 298, 60);
    return sizes;
}

void TPuanBilForm::PrepareView() {
    RegistryKey layout = LayoutKey();
    // Only missing values get their default; sizes that the clerk has stored stay.
    for (const ViewSize& size : ViewSizes())
        if (!layout.Has(size.name)) layout.WriteInteger(size.name, size.defaultSize);
    if (!layout.Has(ViewIsOn)) layout.WriteBool(ViewIsOn, false);
    KisisellestirilmisGorunum->SetChecked(layout.ReadBool(ViewIsOn));
    if (KisisellestirilmisGorunum->Checked()) GorunumYukle();
}

void TPuanBilForm::GorunumYukle() {
    // Taken only the first time. The view is loaded again for each newly typed employee, and by
    // then the current sizes are the clerk's own.
    if (plainSizes_.empty())
        for (const ViewSize& size : ViewSizes()) plainSizes_.push_back(size.read());
    try {
        const RegistryKey layout = LayoutKey();
        // If reading fails midway, the sizes written so far remain and the clerk gets the message.
        for (const ViewSize& size : ViewSizes()) size.write(layout.ReadInteger(size.name, size.defaultSize));
    } catch (const ERegistryException& error) {
        ShowMessageBox(error.Message(), InformationMessage);
    }
}

void TPuanBilForm::GorunumSakla() {
    RegistryKey layout = LayoutKey();
    for (const ViewSize& size : ViewSizes()) layout.WriteInteger(size.name, size.read());
    layout.WriteBool(ViewIsOn, KisisellestirilmisGorunum->Checked());
}

void TPuanBilForm::KisisellestirilmisGorunumClick(TObject*) {
    if (KisisellestirilmisGorunum->Checked()) return GorunumYukle();
    // Saves before the plain sizes return, or those would overwrite the clerk's own. The box is
    // already unchecked, so this also stores that the view is off.
    GorunumSakla();
    const std::vector<ViewSize> sizes = ViewSizes();
    for (size_t i = 0; i < plainSizes_.size(); ++i) sizes[i].write(plainSizes_[i]);
    // Emptied so that the next switch to the clerk's view records the plain sizes afresh.
    plainSizes_.clear();
}

// --- Private pension ---

void TPuanBilForm::ZorunluBireyselEmeklilikAtama1Click(TObject*) {
    if (!Qu_SicilAy->Active() || SicilNo().isEmpty()) return;
    // Checked before anything is saved or asked, so the clerk does not fill in the dialog for a
    // period that has moved.
    DemandUnmovedPeriod();
    SaveChanges();
    const std::unique_ptr<TfrmDonemselKatkiAtama> dialog(CreateComponent<TfrmDonemselKatkiAtama>(nullptr, -1, -1));
    if (dialog->ShowModal() != mrOk) return;
    const CompanyMonth month = CompanyMonth::Current(Sirket());
    PensionContributions written;
    // The result is handed out through the captured variable, so the messages appear only after
    // the storing is done.
    StoreInUnmovedPeriod(InsertOperation, [&] {
        written = CalculateBEMContributions(Module().GetGlobalQueries().Parameters(),
                                            {.Isyeri = month.company,
                                             .SicilNo = SicilNo(),
                                             .Yil = month.year,
                                             .Ay = month.month,
                                             .KesintiNo = dialog->KesintiNo(),
                                             .OncekiKesintiler = dialog->EarlierDeductionNumbers()});
    });
    if (!written.withoutLine.isEmpty())
        ShowMessageBox(
            u"Kesinti yazılmadı: personelin bu ayki puantajında %1 numaralı kesinti yok."_s.arg(dialog->KesintiNo()),
            InformationMessage);
    // Independent of the message above; both can appear after one run.
    if (written.participants == 0)
        ShowMessageBox(
            u"Kesinti yazılmadı: personelin bu ay geçerli bir bireysel emeklilik katılımı yok. Personel "
            "katıldıysa 263 numaralı programda giriniz."_s,
            InformationMessage);
    // The contributions were written past the form's datasets, so the deduction grid and the shown
    // line are both read again.
    Grid_query_ata(3, *KesintiGrid);
    ReadLineAgain();
}
