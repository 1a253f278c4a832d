#pragma once

#include "platform/controls/form.h"
#include "platform/workbook/format_cells_form.form.h"
#include "platform/workbook/spread_sheet_table_view.h"

// Shows the style of the first selected cell. Only what the user changes is applied to the selection, so a row can be
// made bold while each of its amounts keeps its own number format.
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
