#pragma once

#include "framework/messaging/rest/yr_client.h"

// The designer stores it by its number.
enum TVeriKaynagi { vkZelvar, vkMSSQL, vkREST, vkWebPage };

// The query of a data set, and for an outside database the login. A connection belongs to one thread, so it is opened
// by the thread that refreshes.
struct TSQLCon {
    QString VTSunucu;
    QString UName;
    QString Passw;
    QString DBName;
    QString Sorgu;  // what follows the word SELECT
};

// Where the rows of a visual come from. One thread at a time may refresh it.
class TVeriSeti {
public:
    // From a row with the columns of DWVERISETI, its code as VERIKOD.
    void Load(int id, const TDataSet& row);
    // Raises EZelvarWarning without the right. A web page has no rows.
    void Refresh(const QStringList& filters = {});

    // A stored query is a free report: it needs that right, and may name no view that is barred to the user.
    bool CustomWidgetHakKontrol() const;
    static bool CustomWidgetViewHakKontrol(int branch, int ssoUser, const QStringList& views);
    static bool CustomWidgetSerbestRaporHakKontrol();

    int INCKEYNO = 0;
    QString KOD;
    QString ACK;
    TVeriKaynagi VERIKAYNAGI = vkZelvar;
    std::unique_ptr<TYRClient> RESTCLIENT;
    TSQLCon SQLConn;
    QString WebAddress;
    bool YetkiVar = true;

    TClientDataSet Dataset;  // on its first row after Refresh
    QString Filter;          // that these rows have passed

private:
    void LoadRestClient(const TDataSet& row);
    void FillDataset(TDataSet& source, const QStringList& filters);
};

// The designer keeps passwords as the suite keeps all that must come back.
void ScrambleDataSetPassword(QString& text, bool scramble, int key = 0);
// For the driver by which this installation reaches SQL Server.
QString BuildSqlOleDbConnectionString(const QString& database, const QString& password, const QString& user,
                                      const QString& server);
// From pairs of "name||value--".
void AddRestHeaders(const QString& headers, TYRClient& client);
