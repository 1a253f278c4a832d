/*
 * Declares the editor form for a wage code's record, with earnings and allowances as two separate
 * item pages. The handlers are public, take a Sender and share private state: the two pages and a
 * flag that lasts from one handler to the next.
 */
#pragma once

#include "module/shell/table_editor_form.h"
#include "module/termination/kidem_hesap_kodu_form.form.h"
#include "module/termination/severance_item_page.h"

// Program 67: a wage code's rules of severance and notice, and the earnings and allowances that count for them.
class TKidemHesapKoduForm : public TTableEditorForm, public TKidemHesapKoduFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void SourceStateChange(TObject* Sender);
    void TanimPControlChanging(TObject* Sender, bool& AllowChange);
    void TanimPControlChange(TObject* Sender);
    void HesKodExit(TObject* Sender);
    void HesKodRehClick(TObject* Sender);
    void Qu_HesapBeforeDelete(TObject* Sender);
    void Hesap_dsDataChange(TObject* Sender, TField* Field);
    void HesapGridWriteData(int Row);
    void ItemDataChange(TObject* Sender, TField* Field);
    void ItemAfterInsert(TObject* Sender);
    void ItemBeforePost(TObject* Sender);
    void ItemAfterPost(TObject* Sender);
    void ItemBeforeDelete(TObject* Sender);
    void ItemAfterDelete(TObject* Sender);

protected:
    void Activate() override;

private:
    QString WageCode() const;
    TDataSource& SourceOfPage() const;
    void Navigate();

    // Both are empty until they are emplaced, so a handler that can run before then must test them
    // first. An empty optional must not be dereferenced.
    std::optional<SeveranceItemPage> earnings_, allowances_;
    bool changesAmounts_ = false;  // storing the item changes the employees' amounts
};
