#pragma once

#include <QPointer>

#include "platform/controls/form.h"
#include "platform/workbook/find_cells_form.form.h"
#include "platform/workbook/spread_sheet.h"

// Searches the active sheet row by row, from the focused cell to the end and then from the first row on.
class TFindCellsForm : public TForm, public TFindCellsFormComponents {
    Q_OBJECT

public:
    explicit TFindCellsForm(TComponent* owner = nullptr) : TForm(owner) {}

    // With `replaces` the window also offers to replace texts, but only if the user may edit the sheet.
    static void Ask(TdxSpreadSheet& sheets, bool replaces);

    void FindNextClick(TObject* Sender);
    void ReplaceOneClick(TObject* Sender);
    void ReplaceAllClick(TObject* Sender);

private:
    bool Matches(QString text) const;
    bool Matches(CellPosition at) const;
    bool Replace(CellPosition at);
    QString ToComparable(const QString& text) const;

    QPointer<TdxSpreadSheet> sheets_;
};
