#pragma once

#include <map>

#include "framework/forms/zel_form.h"
#include "framework/reports/navigator/frm_navigator_folder.form.h"

class TDataSet;
class TTreeNode;

class TfrmNavigatorFolder : public TZelForm, public TfrmNavigatorFolderComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    // `folders` lists each parent before its subfolders. Selects the folder SelectedFolderId.
    void ShowFolders(TDataSet& folders);
    QString SelectedForlder;
    int SelectedFolderId = -1;
    Event<int /*parent*/, const QString& /*name*/> OnAddFolder;

    void AddFolderPrompt(TObject* Sender);
    void SecClick(TObject* Sender);

private:
    std::map<const TTreeNode*, int> ids_;
};
