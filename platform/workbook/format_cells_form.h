#pragma once

#include "platform/controls/form.h"
#include "platform/workbook/format_cells_form.form.h"
#include "platform/workbook/spread_sheet_table_view.h"

// Shows the look of the first selected cell. Only what the user changes goes to the selection, so that making a row
// bold leaves each of its amounts its own format.
class TFormatCellsForm : public TForm, public TFormatCellsFormComponents {
    Q_OBJECT

public:
    explicit TFormatCellsForm(TComponent* owner = nullptr) : TForm(owner) {}

    static void Ask(TdxSpreadSheetTableView& view);

    void OkClick(TObject* Sender);

private:
    void ShowStyle(const CellStyle& style);
    CellStyle EnteredStyle() const;
};
