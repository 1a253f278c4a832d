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
#include "framework/services/settings_store.h"
#include "platform/controls/screen.h"
#include "platform/grids/cx_grid.h"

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
    // Names are kept in capital letters.
    TXQuery(nullptr).Execute(u"DELETE FROM "_s + GetCrossDBTableName(u"ZELVAR"_s, u"ZELVARREGISTRY"_s) +
                             u" WHERE  REGNAME = "_s + QuotedSQLStr(UpperAscii(name)));
}

bool MaySendGridToExcel() {
    if (CanExportToExcel(Session().Zelvar_Modul(), Session().Zelvar_Program())) return true;
    ShowMessageBox(GetIdText(-7032), InformationMessage);
    return false;
}

void SendGridToExcel(const TcxGridTableView& view) {
    const QString file = GetTempFolder() + u'{' + NewGuidText() + u"}.xlsx"_s;
    {
        const BusyCursor busy;
        ExportGridToXlsx(view, file);
    }
    try {
        OpenDocument(u"open"_s, file);
    } catch (const EZelvarWarning&) {
        ShowMessageBox(GetIdText(-1482), InformationMessage);
    }
}
