/*
 * Decides who may add columns to a grid and turns a user's column into a column definition.
 * OfferColumnWizard puts an item into the grid's menu, greyed out when the user lacks the right;
 * clicking it opens the wizard with the statement asked for at that moment.
 */
#include "framework/grids/grid_user_columns.h"

#include "framework/data/user_rights.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/str_column.h"

namespace {

bool MayDefineColumns() {
    constexpr int module = 22, program = 85, runs = 4;
    return CheckUserRight(module, program, runs, EncodeDate(1900, 1, 1), false, false, {});
}

}  // namespace

bool ProductHasUserColumns() { return ThreadSession && ThreadSession->ZelvarPrg() == npProf; }

void DescribeUserColumn(TCustomStrColumn& definition, const TGridColumnExt& column) {
    // A number outside the known kinds becomes zdstNone, because ZDSType later serves as an index
    // into ZDSVal.
    const bool isKind = column.ZdsType >= zdstNone && column.ZdsType <= zdstDovFiyat;
    definition.SetTitle(column.Caption);
    definition.DataField = column.DataFieldName();
    definition.SetWidth(column.ColWidth);
    definition.ZDSType = isKind ? TZDSType(column.ZdsType) : zdstNone;
    // Keeps just the address, so `column` must outlive the definition.
    definition.ExtendedObject = &column;
}

void OfferColumnWizard(TPopupMenu& menu, TControl& grid, std::function<QString()> statement) {
    const QString name = u"mnInternalCustomizationItem"_s;
    // The item is looked up by name among the grid's components, so a second call reuses it with
    // the handler of the first.
    auto* item = qobject_cast<TMenuItem*>(grid.FindComponent(name));
    if (!item) {
        item = new TMenuItem(&grid);
        item->SetName(name);
        item->SetCaption(GetIdText(-7132));
        item->OnClick = [&grid, statement](TObject*) { TGridColumnExtManager(&grid).ShowWizard(statement()); };
    }
    item->SetEnabled(MayDefineColumns());
    AppendToMenu(menu, item);
}
