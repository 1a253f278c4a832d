#include "framework/visuals/tag_wizard.h"

#include "framework/controls/tag_editor.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "framework/visuals/tag_wizard.form.inc"

namespace {

[[maybe_unused]] const auto offeredToForms = ShowTagWizard = [](TBasisZelForm& form, const TagSubject& subject) {
    TZelvarTagDetailItem item{.TagType = subject.kind == TagKind::OfRecord ? zttData : zttMenu,
                              .ModulNo = subject.module,
                              .ProgramNo = subject.program};
    item.PrepareData(subject.keyData, subject.tables);
    item.PrepareData(subject.caption);
    TfrmTagWizard::ShowWizard(&form, item);
};

}  // namespace

TfrmTagWizard::TfrmTagWizard(TComponent* owner, TZelvarTagDetailItem item) : TZelForm(owner), item_(std::move(item)) {}

void TfrmTagWizard::ShowWizard(TComponent* owner, const TZelvarTagDetailItem& pTagDetailBaseItem) {
    const std::unique_ptr<TForm> wizard(CreateComponent<TfrmTagWizard>(owner, pTagDetailBaseItem));
    wizard->ShowModal();
}

void TfrmTagWizard::FormCreate(TObject*) {
    // Disables Delete and Ctrl+X, because a tag that is removed here is also deleted from the database.
    TagEditControl->OnKeyDown = [](TObject*, quint16& key, TShiftState shift) {
        if (key == Key::Delete || (shift.ctrl && key == 'X')) key = Key::None;
    };
    ShowStoredTags();
}

// Moves the focus away, so that a word that is still being typed becomes a tag.
void TfrmTagWizard::FormCloseQuery(TObject*, bool&) { btnKapat->SetFocus(); }

void TfrmTagWizard::ShowStoredTags() {
    FList =
        TZelvarTagList::GetTags(item_.ModulNo, item_.ProgramNo, item_.TagType, {}, item_.TaggedData, item_.ParamVal);
    TStringList words;
    for (const TZelvarTag& tag : FList) words.Add(tag.TagValue);
    TagEditControl->OnChange = {};
    TagEditControl->SetTags(&words);
    TagEditControl->OnChange = [this](TObject*) {
        try {
            StoreChanges();
        } catch (const Exception&) {
            ReportException();
            ShowStoredTags();
        }
    };
}

// Compares the stored tags with those in the editor. So it doesn't matter by which key or command the user has changed
// them.
void TfrmTagWizard::StoreChanges() {
    const QStringList words = TagEditControl->Tags()->ToList();
    std::erase_if(FList, [&](const TZelvarTag& tag) {
        if (words.contains(tag.TagValue)) return false;
        Remove(tag);
        return true;
    });
    for (const QString& word : words) {
        if (std::ranges::count(FList, word, &TZelvarTag::TagValue) > 0) continue;
        TZelvarTag tag{.TagValue = word, .Items = {item_}};
        tag.SaveOrUpdate();
        FList.push_back(std::move(tag));
    }
}

void TfrmTagWizard::Remove(const TZelvarTag& tag) const {
    for (const TZelvarTagDetailItem& item : tag.Items)
        if (CompareTextDB(item.TaggedData, item_.TaggedData) == 0 && item.TagType == item_.TagType &&
            item.ModulNo == item_.ModulNo && item.ProgramNo == item_.ProgramNo)
            return TZelvarTag::DeleteTagTra(item.Inckeyno);
}

#include "moc_tag_wizard.cpp"
