#pragma once

#include "platform/controls/form.h"
#include "platform/grids/cx_filter.h"
#include "platform/grids/cx_filter_dialog.form.h"

// Asks for one or two conditions on a column: "at least 20.000 and below 30.000".
class TcxFilterDialog : public TForm, public TcxFilterDialogComponents {
    Q_OBJECT

public:
    explicit TcxFilterDialog(TComponent* owner = nullptr) : TForm(owner) {}

    static void Ask(TcxGridColumn& column);

    void FormCreate(TObject* Sender);
    void OkClick(TObject* Sender);

private:
    void ShowFilterOf(const TcxGridColumn& column);
    TcxColumnFilter ReadFilter() const;

    const TcxGridColumn* column_ = nullptr;
};
