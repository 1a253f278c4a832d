/*
 * Sets up a company database with a table of groups for the grid tests and records the SQL sent to
 * it. The constructor offers a connection library whose settings point at the recorder, so
 * statements sent through it can be counted. AddGroups and AddUserColumn write straight through
 * the database driver. PopupItem stands apart: it makes a grid fill its pop-up menu without a
 * mouse.
 */
#pragma once

#include <QContextMenuEvent>
#include <QCoreApplication>
#include <QWidget>

#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "framework/foundation/library_slots.h"
#include "platform/controls/menu.h"
#include "platform/runtime/string_list.h"
#include "tests/support/company_session.h"
#include "tests/support/sql_recorder.h"

// A company whose product lets users add columns to grids. AddGroups fills a table to be listed, and Recorder keeps the
// statements that the connections are sent.
class GroupsCompany {
    class BranchSession : public TBasisClass {
        QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
    };

public:
    explicit GroupsCompany(const std::function<void(SqlDriver&)>& fill = {}) : Session(fill, npProf) {
        Session->SetTblWhrFNValue(Variant(0));
        library_.Export<GetZelvarDbxExport>(
            "GetZelvarDBX", [](auto...) { return DbxSettings{.ConnectionString = SqlRecorder::ConnectionString()}; });
        // The slot is emptied here and again in the destructor, so a library loaded by one test
        // isn't carried over into another.
        FreeGeneralDll(ConnectionLibrarySlot);
    }
    ~GroupsCompany() { FreeGeneralDll(ConnectionLibrarySlot); }

    // Pads with zeros to five digits, so 7 gives G00007 and the codes sort like their numbers.
    static QString Group(int number) { return u"G%1"_s.arg(number, 5, 10, QChar(u'0')); }
    void Run(const QString& statement, const std::vector<Variant>& values = {}) {
        Session.Database.Driver().Execute(statement, values);
    }
    void AddGroups(int count) {
        // One transaction for all rows keeps large counts fast.
        Session.Database.Driver().Begin();
        for (int i = 1; i <= count; ++i)
            Run(u"INSERT INTO PERGRUP (GRUP_KOD, GRUP_ISIM) VALUES (?, ?)"_s, {Group(i), u"Şube %1"_s.arg(i)});
        Session.Database.Driver().Commit();
    }
    void AddUserColumn(const QString& grid, const QString& field, const QString& query, int branch = -1) {
        // The caption is the first 20 characters of the field plus a suffix. The branch is -1
        // unless the caller names one.
        Run(u"INSERT INTO GRIDCUSTOMCOLUMN (CONTROLNAME, COLUMNCAPTION, FIELDNAME, COLUMNQUERY, COLUMNWIDTH, ZDS, "
            "SUBE_KODU) VALUES (?, ?, ?, ?, 90, 0, ?)"_s,
            {grid, field.left(20) + u" Başlığı"_s, field, query, branch});
    }
    // The recorded text is trimmed but the argument is not, so pass it without outer blanks.
    int TimesSent(const QString& statement) const {
        return int(
            std::ranges::count_if(Recorder.Texts(), [&](const QString& text) { return text.trimmed() == statement; }));
    }
    static void SetUpGroupQuery(TXQuery& query) {
        query.TableName = u"PERGRUP"_s;
        query.MasterFields()->Add(u"GRUP_KOD"_s);
        query.SQL()->SetText(u"SELECT * FROM PERGRUP"_s);
        query.DeleteWarning = false;
    }

    CompanySession<BranchSession> Session;
    // Must be declared after Session, whose connection string it is built from.
    SqlRecorder Recorder{Session.Database.ConnectionString()};

private:
    OfferedLibrary library_{u"ZelDBXC.DLL"_s};
};

// The item with this caption in the grid's pop-up menu; null for none.
inline TMenuItem* PopupItem(TWinControl& grid, const QString& caption) {
    if (!grid.PopupMenu()) grid.SetPopupMenu(new TPopupMenu(&grid));
    // Keeps the menu from opening on the screen; the event below is sent just so that the grid
    // prepares its items.
    grid.PopupMenu()->AutoPopup = false;
    QContextMenuEvent event(QContextMenuEvent::Other, QPoint(), QPoint());
    QCoreApplication::sendEvent(grid.Widget(), &event);
    return grid.PopupMenu()->Items()->Find(caption);
}
