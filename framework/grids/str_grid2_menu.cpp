/*
 * Builds the grid's menu items once, puts them into whichever pop-up menu is about to open, and
 * carries out their clicks. BuildPopupItems has to run before DoLoadLanguages and ContextPopup,
 * which use the item pointers without a null check. On opening, ContextPopup uses the menu already
 * assigned or has FillOwnMenu supply ownMenu_. Clicks then act on the view directly, or on a
 * stored layout whose key LayoutName derives from the session and the grid's name.
 */
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_services.h"
#include "framework/grids/str_grid2.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr int SaveTag = 2;
constexpr int DeleteTag = 3;

TMenuItem* MakeItem(const QString& name, int textNo, const QString& caption) {
    auto* item = new TMenuItem;
    item->SetName(name);
    item->SetCaption(GridMenuText(textNo, caption));
    return item;
}

void CheckItem(TObject* item, bool checked) {
    if (auto* menuItem = qobject_cast<TMenuItem*>(item)) menuItem->SetChecked(checked);
}

}  // namespace

void TStrGrid2::BuildPopupItems() {
    ownMenu_ = std::make_unique<TPopupMenu>();
    sendItem_ = MakeItem(u"mnInternalGonderItem"_s, -1466, u"Gönder"_s);
    // The Excel entry is a child of this item, so the parent just opens a submenu. SendIt ignores
    // its sender, so the tag 1 plays no part in it.
    AddGridMenuItem(*sendItem_, {}, GridMenuText(-5420, u"Excel"_s), 1, TNotifyEvent(this, &TStrGrid2::SendIt));
    groupingItem_ = MakeItem(u"mnInternalSetGrouping"_s, -5421, u"Gruplama"_s);
    groupingItem_->OnClick = TNotifyEvent(this, &TStrGrid2::SetGrouping);
    fitItem_ = MakeItem(u"mnAutosizeColumns"_s, -5650, u"Kolonları Sığdır"_s);
    fitItem_->OnClick = [this](TObject*) { View()->ApplyBestFit(); };
    filterRowItem_ = MakeItem(u"mnAutoFilterRow"_s, -7246, u"Filtre Satırı"_s);
    filterRowItem_->OnClick = TNotifyEvent(this, &TStrGrid2::ToggleFilterRow);
    // Both layout entries share this handler; SetLayout tells them apart by tag, so SaveTag and
    // DeleteTag must stay different.
    const auto setLayout = [this](TObject* sender) { SetLayout(sender); };
    layoutItem_ = MakeItem(u"mnInternalSetLayout"_s, -5651, u"Görünüm Ayarları "_s);
    AddGridMenuItem(*layoutItem_, u"mnInternalSaveLayOut"_s, GridMenuText(-5652, u"Görünümü Sakla"_s), SaveTag,
                    setLayout);
    AddGridMenuItem(*layoutItem_, u"mnInternaldeleteLayOut"_s, GridMenuText(-5653, u"Standart Görünüm"_s), DeleteTag,
                    setLayout);
}

void TStrGrid2::DoLoadLanguages() { sendItem_->SetCaption(GridMenuText(-1466, u"Gönder"_s)); }

// Runs before the pop-up menu opens. In a menu of the form, the grid's items follow the form's own ones.
void TStrGrid2::ContextPopup() {
    if (CustomDataType) return;
    // The check marks are read from the view at each opening, so they are right even if something
    // other than a click on these items changed it.
    filterRowItem_->SetChecked(View()->FilterRow());
    groupingItem_->SetChecked(View()->GroupByBox());
    // FillOwnMenu assigns ownMenu_ as the pop-up menu, which is what makes the dereference below
    // valid. At later openings a menu is found and this step is skipped.
    if (!PopupMenu()) FillOwnMenu();
    TPopupMenu& menu = *PopupMenu();
    AppendToMenu(menu, groupingItem_);
    if (GonderEnable) {
        sendItem_->SetEnabled(true);
        AppendToMenu(menu, sendItem_);
    }
    if (SaveLayoutEnable) AppendToMenu(menu, layoutItem_);
    AppendToMenu(menu, fitItem_);
    AppendToMenu(menu, filterRowItem_);
    PreparePopupMenu(menu);
}

void TStrGrid2::FillOwnMenu() {
    for (TMenuItem* item : MenuItems()) {
        // An item is taken out of its former menu before it is added here. Without
        // SaveLayoutEnable, layoutItem_ is taken out but not added again.
        if (item->Parent()) item->Parent()->Remove(item);
        if (item != layoutItem_ || SaveLayoutEnable) ownMenu_->Items()->Add(item);
    }
    // The grid keeps ownership through ownMenu_; the menu property gets a plain pointer.
    SetPopupMenu(ownMenu_.get());
}

std::vector<TMenuItem*> TStrGrid2::MenuItems() const {
    std::vector<TMenuItem*> items{sendItem_, groupingItem_, layoutItem_, fitItem_, filterRowItem_};
    // Dropping nulls lets FillOwnMenu dereference the entries without a check.
    std::erase(items, nullptr);
    return items;
}

// --- Layouts ---

QString TStrGrid2::LayoutName(const QString& prefix) const {
    // The key has fixed places, so missing parts still leave their underscores. Without a session,
    // a grid named grd gets ZCXGRIDVIEW__grd__0_-1_-1 as its layout key.
    const TBasisClass* const session = ThreadSession;
    const auto number = [session](auto value) { return QString::number(session ? (session->*value)() : -1); };
    return prefix + QStringList{session ? session->DataBaseName() : QString(),
                                Name(),
                                session ? session->Zelvar_User_Name() : QString(),
                                QString::number(session ? session->ZelvarPrgId() : 0),
                                number(&TBasisClass::Zelvar_Modul),
                                number(&TBasisClass::Zelvar_Program)}
                        .join(u'_');
}
QString TStrGrid2::LayoutRegName() const { return LayoutName(u"ZCXGRIDVIEW_"_s); }
QString TStrGrid2::LayoutInfoRegName() const { return LayoutName(u"ZCXGRIDVIEW_INFO_"_s); }

void TStrGrid2::SetLayout(TObject* Sender) {
    // A null sender, or one with another tag, changes nothing.
    const auto* const item = qobject_cast<TComponent*>(Sender);
    if (item && item->Tag == SaveTag) SaveLayoutGrid();
    if (item && item->Tag == DeleteTag) DeleteLayoutGrid();
}

void TStrGrid2::SaveLayoutGrid() {
    SaveGridLayout(*View(), LayoutRegName());
    AfterSaveLayout();
}

void TStrGrid2::LoadLayoutGrid() {
    // The flag and the order indexes change just when a stored layout was applied; AfterLoadLayout
    // runs in either case.
    if (LoadGridLayout(*View(), LayoutRegName())) {
        AutoBestAlreadyDone = true;
        RefreshOrderIndexes();
    }
    AfterLoadLayout();
}

void TStrGrid2::DeleteLayoutGrid() {
    DeleteGridLayout(LayoutRegName());
    AfterDeleteLayout();
}

// --- Export, groups and filter ---

void TStrGrid2::SendIt(TObject*) {
    // Asked first, so a refusal also keeps OnBeforeExport from running.
    if (!MaySendGridToExcel()) return;
    OnBeforeExport(this);
    SendGridToExcel(*View());
}

// Returns the given name on success and a null string when the export throws an Exception, so
// callers learn that it failed but not why.
QString TStrGrid2::ExportToFile(const QString& AfileName) {
    try {
        ExportGridToText(*View(), AfileName);
        return AfileName;
    } catch (const Exception&) {
        return {};
    }
}

void TStrGrid2::SetGrouping(TObject* Sender) {
    View()->SetGroupByBox(!View()->GroupByBox());
    // The mark is taken from the view after the change, not flipped by itself, so the two can't
    // drift apart. A sender that is no menu item is ignored.
    CheckItem(Sender, View()->GroupByBox());
}

void TStrGrid2::ToggleFilterRow(TObject* Sender) {
    View()->SetFilterRow(!View()->FilterRow());
    CheckItem(Sender, View()->FilterRow());
}

void TStrGrid2::SetSkin(const QString& ASkinName) {
    // Setting the same name again leaves NativeStyle as it is; a different name turns it off.
    if (SkinName == ASkinName) return;
    NativeStyle = false;
    SkinName = ASkinName;
}

void TStrGrid2::ApplyBestFitColumns(bool) {
    if (!CustomDataType) View()->ApplyBestFit();
}
