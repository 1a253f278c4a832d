#pragma once

#include "framework/messaging/rest/yr_client.h"

// The source of a data set. The designer stores these numbers, so don't change them.
enum TVeriKaynagi { vkZelvar, vkMSSQL, vkREST, vkWebPage };

// The query of a data set, and the login if it reads another database. The thread that calls Refresh opens the
// connection, because a connection belongs to one thread.
struct TSQLCon {
    QString VTSunucu;
    QString UName;
    QString Passw;
    QString DBName;
    QString Sorgu;  // what follows the word SELECT
};

// A data set, which provides the rows of a visual. Only one thread at a time may call Refresh.
class TVeriSeti {
public:
    // Reads the definition from a row with the columns of DWVERISETI. Its code must be named VERIKOD there.
    void Load(int id, const TDataSet& row);
    // Reads the rows. Raises EZelvarWarning if the user has no right to them. A web page has no rows.
    void Refresh(const QStringList& filters = {});

    // Whether the user may run the stored query. He needs the right to free reports, and the query may not name a view
    // that is barred to him.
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
    QString Filter;          // the conditions that these rows meet

private:
    void LoadRestClient(const TDataSet& row);
    void FillDataset(TDataSet& source, const QStringList& filters);
};

// Scrambles or unscrambles a password in the way in which the designer stores it.
void ScrambleDataSetPassword(QString& text, bool scramble, int key = 0);
// Builds the connection string for the SQL Server driver that this installation uses.
QString BuildSqlOleDbConnectionString(const QString& database, const QString& password, const QString& user,
                                      const QString& server);
// Adds headers to the client's requests. `headers` consists of pairs like "name||value--".
void AddRestHeaders(const QString& headers, TYRClient& client);
