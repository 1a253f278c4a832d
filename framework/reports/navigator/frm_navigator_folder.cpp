/*
 * Shows report folders as a tree, from which the user picks one or to which he adds one.
 * ShowFolders fills the tree together with ids_, through which the two handlers turn the selected
 * node into a folder number.
 */
#include "framework/reports/navigator/frm_navigator_folder.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/input_box.h"
#include "framework/foundation/messages.h"
#include "platform/controls/standard.h"
#include "platform/data/dataset.h"

#include "framework/reports/navigator/frm_navigator_folder.form.inc"

void TfrmNavigatorFolder::ShowFolders(TDataSet& folders) {
    Klasorler->Items()->Clear();
    ids_.clear();
    std::map<int, TTreeNode*> nodes;
    for (folders.First(); !folders.Eof(); folders.Next()) {
        const int id = int(folders.FieldByName(u"id")->AsInteger());
        // The lookup gives null for a parent that has not been read yet, so the order of the
        // records matters.
        TTreeNode* const parent = nodes[int(folders.FieldByName(u"parentId")->AsInteger())];
        nodes[id] = Klasorler->Items()->AddChild(parent, folders.FieldByName(u"name")->AsString());
        ids_[nodes[id]] = id;
    }
    Klasorler->FullExpand();
    if (TTreeNode* const chosen = nodes[SelectedFolderId]) Klasorler->SetSelected(chosen);
}

void TfrmNavigatorFolder::AddFolderPrompt(TObject*) {
    constexpr int folderNameText = -7002;
    // Without a selection the new folder gets the parent -1.
    const int parent = Klasorler->Selected() ? ids_.at(Klasorler->Selected()) : -1;
    const QString name =
        ShowInputBox(this, {.Caption = GetIdText(folderNameText), .MaxLength = 255}).ToText().trimmed();
    if (!name.isEmpty()) OnAddFolder(parent, name);
}

void TfrmNavigatorFolder::SecClick(TObject*) {
    const TTreeNode* const node = Klasorler->Selected();
    // Without a selection the dialog stays open and the earlier choice remains.
    if (!node) return;
    SelectedFolderId = ids_.at(node);
    SelectedForlder = node->Text();
    ModalResult = mrOk;
}

#include "moc_frm_navigator_folder.cpp"
