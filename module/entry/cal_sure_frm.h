#pragma once

#include "module/entry/cal_sure_frm.form.h"
#include "module/shell/table_editor_form.h"

// Edits the multipliers that replace an item's own multiplier from a given number of years of service on.
class TCalSureFrm : public TTableEditorForm, public TCalSureFrmComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void CalSourceDataChange(TObject* Sender, TField* Field);
    void HesapKoduChange(TObject* Sender);
    void tipChange(TObject* Sender);
    void SiraNoChange(TObject* Sender);
    void YilSayExit(TObject* Sender);
    void PanUstExit(TObject* Sender);
    void CalSureQBeforePost(TObject* Sender);
    void CalSureGridWriteData(int Row);

private:
    struct Item {
        int kind;
        QString number, name;
    };

    void Choose(const QString& column, const Variant& value);
    void ShowKey();

    std::vector<Item> KykmIsim;
    int offeredKind_ = 0;
    bool isShowingKey_ = false;
};
