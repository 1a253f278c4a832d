#include "framework/grids/grid_services.h"

#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_menu.h"
#include "framework/services/settings_store.h"
#include "platform/controls/screen.h"
#include "platform/grids/cx_grid.h"

namespace {

QString NewFileName(const QString& ending) { return GetTempFolder() + u'{' + NewGuidText() + u'}' + ending; }

void Open(const QString& file) {
    try {
        OpenDocument(u"open"_s, file);
    } catch (const EZelvarWarning&) {
        ShowMessageBox(GetIdText(-1482), InformationMessage);
    }
}

}  // namespace

void SaveGridLayout(const TcxGridTableView& view, const QString& name) {
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(name);
    settings.WriteString(name, view.StoreLayout());
}

bool LoadGridLayout(TcxGridTableView& view, const QString& name) {
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(name);
    const QString layout = settings.ReadString(name);
    if (layout.isEmpty() || !view.RestoreLayout(layout)) return false;
    if (view.IsFiltered()) view.SetFilterRow(true);
    return true;
}

void DeleteGridLayout(const QString& name) {
    // The names of settings are stored in capital letters.
    TXQuery(nullptr).Execute(u"DELETE FROM "_s + GetCrossDBTableName(u"ZELVAR"_s, u"ZELVARREGISTRY"_s) +
                             u" WHERE  REGNAME = "_s + QuotedSQLStr(UpperAscii(name)));
}

bool MaySendGridToExcel() {
    if (CanExportToExcel(Session().Zelvar_Modul(), Session().Zelvar_Program())) return true;
    ShowMessageBox(GetIdText(-7032), InformationMessage);
    return false;
}

QString CreateGridWorkbook(const TcxGridTableView& view) {
    const BusyCursor busy;
    const QString file = NewFileName(u".xlsx"_s);
    ExportGridToXlsx(view, file);
    return file;
}

void SendGridToExcel(const TcxGridTableView& view) { Open(CreateGridWorkbook(view)); }

void SendGridToHtml(const TcxGridTableView& view) {
    const QString file = NewFileName(u".html"_s);
    ExportGridToHtml(view, file);
    Open(file);
}

void MakeCheckBoxColumn(TcxGridColumn& column) {
    column.ValueType = ftBoolean;
    column.SetEditor(TcxGridColumn::edCheckBox);
    column.SetAlignment(TControl::taCenter);
    column.CheckedText = GridMenuText(-1558, u"Evet"_s);
    column.UncheckedText = GridMenuText(-1559, u"Hayır"_s);
}
