/*
 * Copies a voucher's master row and lines into one JSON text, and later stores that text as one
 * row of SILINENKAYITLAR. Capture has to run while the rows still exist; Save takes the voucher's
 * data only from the members that Capture filled, so it can follow the deletion. The JSON also
 * holds the table names, key fields and SELECT texts that belong to the copied rows.
 */
#include "framework/vouchers/deleted_voucher.h"

#include <nlohmann/json.hpp>

#include "framework/data/record_json.h"
#include "framework/data/session_branch.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_text.h"
#include "framework/product_lines/general_session.h"
#include "platform/data/ado.h"
#include "platform/runtime/clock.h"

namespace {

using Json = nlohmann::ordered_json;

Json RowToJson(const TXQuery& query) { return Json::parse(RecordToJsonText(query).toStdString()); }

// Adds the data with which the accounting module can write the rows back.
void AddTableDescription(Json& voucher, const std::string& prefix, const char* table, const char* keys,
                         const QString& select) {
    // The prefix keeps two descriptions apart in one flat object: the master's keys have none,
    // those of the lines begin with "MuhFis.".
    voucher[prefix + "TableName"] = table;
    voucher[prefix + "OprTableName"] = "";
    voucher[prefix + "MasterFields"] = keys;
    voucher[prefix + "IsItWorkPlace"] = false;
    voucher[prefix + "SQL.Text"] = select.toStdString();
}

}  // namespace

std::optional<DeletedVoucher> DeletedVoucher::Capture(const PConnect_Rec& books, const VoucherId& voucher,
                                                      TDateTime date, bool inSessionsBranch) {
    const QString master = Sql(u"SELECT * FROM TBLMUHMAS WHERE %1%2", Raw(voucher.MasterCondition()),
                               Raw(inSessionsBranch ? u" AND "_s + Session().WhereXValue() : QString()));
    const QString lines = Sql(u"SELECT * FROM TBLMUHFIS WHERE %1 ORDER BY SIRA", Raw(voucher.LinesCondition()));
    // One query object serves both SELECTs, so everything needed from the master row is read
    // before Find(lines) replaces it.
    TMuhXQuery row(books);
    if (!row.Find(master)) return {};
    DeletedVoucher deleted;
    deleted.voucher_ = voucher;
    deleted.date_ = date;
    deleted.kind_ = row.TextOf(u"FISTIP");
    deleted.title_ = row.TextOf(u"MASACIK1");
    Json json = RowToJson(row);
    AddTableDescription(json, "", "MUHMAS", "AY_KODU\r\nMAS_FISNO\r\nYIL_KODU\r\n", master);
    AddTableDescription(json, "MuhFis.", "MUHFIS", "AY_KODU\r\nFISNO\r\nSIRA\r\nYIL_KODU\r\n", lines);
    json["Kalem"] = Json::array();
    // BA 1 counts as debit and any other value as credit: a line of 100 with BA 1 and lines of 60
    // and 40 with BA 2 give 100 on both sides.
    for (row.Find(lines); !row.Eof(); row.Next()) {
        Json line = RowToJson(row);
        line["INCKEYNOEK"] = nullptr;
        json["Kalem"].push_back(std::move(line));
        (row.TextOf(u"BA") == u"1" ? deleted.debit_ : deleted.credit_) += row.AmountOf(u"TUTAR");
    }
    deleted.json_ = QString::fromStdString(json.dump());
    return deleted;
}

void DeletedVoucher::Save() const {
    const TG_VClass* session = GeneralSession();
    // Lends its connection to the command, and is declared first so that it is destroyed last.
    TXQuery connection(nullptr);
    connection.OpenForTestConnection();
    TADOCommand command;
    command.SetConnection(connection.DataBase());
    command.SetCommandText(
        Sql(u"INSERT INTO SILINENKAYITLAR(ISLETME_KODU,SUBE_KODU,MODUL_NO,PROGRAM_NO,KEY1,KEY2,KEY3,INFOCOLUMN1,"
            "INFOCOLUMN2,INFOCOLUMN3,INFOCOLUMN4,INFOCOLUMN5,SILINEN_KAYIT,KAYITYAPANKUL,KAYITTARIHI) VALUES "
            "(%1,%2,12,4,%3,%4,%5,%6,%7,%8,%9,%10,:SILINENKAYIT,%11,%12)",
            session ? session->Isletme_Kodu() : SessionBranch::Read().BusinessUnit, Session().GetValue().toInt(),
            QString::number(voucher_.month), voucher_.number, QString::number(voucher_.year), DateToText(date_), kind_,
            title_, FloatToDisplayStr(debit_), FloatToDisplayStr(credit_), Session().Zelvar_User_Name().left(12),
            SqlDate(Now(), true)));
    // The text is bound as raw UTF-16 bytes. size() counts 16-bit units, hence two bytes for each;
    // no terminator is stored.
    command.Parameters.FindParam(u"SILINENKAYIT"_s)->Value =
        QByteArray(reinterpret_cast<const char*>(json_.utf16()), json_.size() * 2);
    command.Execute();
}
