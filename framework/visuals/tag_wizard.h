#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/tag_wizard.form.h"
#include "framework/visuals/zelvar_tag.h"

// The window for the tags of a record or a program. Every tag that is added or removed is stored at once.
class TfrmTagWizard : public TZelForm, public TfrmTagWizardComponents {
    Q_OBJECT

public:
    TfrmTagWizard(TComponent* owner, TZelvarTagDetailItem item);
    static void ShowWizard(TComponent* owner, const TZelvarTagDetailItem& pTagDetailBaseItem);

    void FormCreate(TObject* Sender);
    void FormCloseQuery(TObject* Sender, bool& CanClose);

private:
    void ShowStoredTags();
    void StoreChanges();
    void Remove(const TZelvarTag& tag) const;

    const TZelvarTagDetailItem item_;
    TZelvarTagList FList;
};
