/*
 * Builds a link in two steps: the user picks a program in a grid, then records in the look-up that
 * belongs to that program's action. The selection window copies its choice out only when it was
 * closed with OK. The grid's record numbers serve as indexes into programs_, so that list must
 * keep its order once it is bound to the grid.
 */
#include "framework/forms/link_form_selection.h"

#include "framework/controls/form_link_factory.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/controls/standard.h"
#include "framework/forms/link_form_selection.form.inc"

// When no program is picked, the target keeps ActNone and the remaining steps still run with it.
// GetZelLink must therefore return an object for ActNone too.
std::unique_ptr<TZelFormLink> ShowLinkWizard() {
    TZelLinkInfo target;
    ShowLinkFormSelection(target);
    const QStringList values = TZelFormlinkFactory::ShowActionLookup(target.ActionType).split(u';');
    std::unique_ptr<TZelFormLink> link = TZelFormlinkFactory::GetZelLink(target.ActionType, values);
    // Only a filled, valid link is described, as the first item's value and the program's name:
    // "120" and "Stock" give "120 - Stock".
    if (!link->EmptyLink() && link->isValid())
        link->Description = link->Item(0)->CtrlValue + u" - "_s + target.LinkDesc;
    return link;
}

void ShowLinkFormSelection(TZelLinkInfo& link) {
    const std::unique_ptr<TfrmLinkFormSelection> window(CreateComponent<TfrmLinkFormSelection>());
    // The records are counted before the window is shown, so FormCreate must have filled the grid
    // by then.
    if (window->grdModules->View()->RecordCount() == 0)
        ShowMessageBox(u"Bağlantı eklenemedi, çünkü menünüzde bağlantı eklenebilecek bir program yok."_s,
                       InformationMessage);
    else if (window->ShowModal() == mrOk)
        link = window->flink;
}

void TfrmLinkFormSelection::FormCreate(TObject*) {
    SetCaption(GetTextById(-6149));
    btnTamam->SetCaption(GetTextById(-44));
    btnVazgec->SetCaption(GetTextById(-37));
    miExpand1->SetCaption(GetTextById(-4710));
    miCollapse1->SetCaption(GetTextById(-4711));
    TcxGridTableView& view = *grdModules->View();
    TcxGridColumn* const module = grdModules->AddColumn(GetTextById(-547), {.DataPropName = u"ModInfo"_s}, 172);
    grdModules->AddColumn(GetTextById(-579), {.DataPropName = u"ProgNo"_s}, 110);
    grdModules->AddColumn(GetTextById(-557), {.DataPropName = u"ProgName"_s}, 360);
    view.SetFindPanel(true, u"Buradan arama yapabilirsiniz..."_s);
    view.SetFilterCaseInsensitive(true);
    view.SetColumnAutoWidth(true);
    // Sorts the module column by module number instead of by its text: modules 3 and 10 give -7,
    // so 3 comes first. Other columns keep the order they were given.
    view.OnCompare = [this, module](TcxGridColumn* column, int record, int other, int& order) {
        if (column == module) order = programs_[size_t(record)]->ModNo - programs_[size_t(other)]->ModNo;
    };
    view.OnCellDblClick = [this](TObject*, int, TcxGridColumn*) { btnTamamClick(btnTamam); };
    module->SetGroupIndex(0);
    // The pointers belong to catalogue_, which is declared before programs_ and so outlives it.
    for (const auto& program : catalogue_.List()) programs_.push_back(program.get());
    grdModules->ListView().BindToList(programs_);
}

// Also serves a double click, which uses the focused record and not the cell it reports. Without a
// focused record the window stays open.
void TfrmLinkFormSelection::btnTamamClick(TObject*) {
    const int record = grdModules->View()->FocusedRecord();
    if (record < 0) return;
    const TWidgetRights& program = *programs_[size_t(record)];
    flink = {program.ProgName, TZelFormlinkFactory::GetLinkAction(program.ModNo, program.ProgNo)};
    ModalResult = mrOk;
}

void TfrmLinkFormSelection::miExpand1Click(TObject*) { grdModules->View()->FullExpand(); }
void TfrmLinkFormSelection::miCollapse1Click(TObject*) { grdModules->View()->FullCollapse(); }

#include "moc_link_form_selection.cpp"
