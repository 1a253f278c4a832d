/*
 * Lists the branches that can be excluded from a shared record and writes the ticks back to
 * TBLKODHARICHAR. AlterCreate stores the record's code and table name before it calls
 * ShowBranches, whose query needs both to find the exclusions already stored. ShowBranches fills
 * SubeList and cbSubeList in step, and Save goes through the two by the same line number, so
 * neither may be sorted or changed alone.
 */
#include "framework/forms/sube_kisit.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "platform/controls/standard.h"

#include "framework/forms/sube_kisit.form.inc"

TfrmSubeKisit* TfrmSubeKisit::AlterCreate(TComponent* AOwner, const QString& PKod, const QString& PTableName,
                                          int businessUnit) {
    auto* const form = CreateComponent<TfrmSubeKisit>(AOwner);
    form->Kod = PKod;
    // Callers pass the name without its prefix: "STOK" is stored and queried as "TBLSTOK".
    form->Table_Name = u"TBL"_s + PTableName;
    form->ShowBranches(businessUnit);
    return form;
}

// Head offices and the branch that stands for the whole group are never excluded.
void TfrmSubeKisit::ShowBranches(int businessUnit) {
    // The conditions on HARIC belong to the outer join, not to WHERE, so a branch without an
    // exclusion row stays in the list. Its TABLENAME is then null, which reads as empty text and
    // leaves the line unticked.
    QString statement =
        u" SELECT ISLETME.ADI, SUBE.UNVAN, SUBE.SUBE_KODU, MERKEZMI,TABLENAME FROM TBLSUBELER SUBE "
        "INNER JOIN TBLISLETMELER ISLETME ON (SUBE.ISLETME_KODU = ISLETME.ISLETME_KODU) "
        "LEFT OUTER JOIN TBLKODHARICHAR HARIC ON (HARIC.TABLENAME="_s +
        QuotedSQLStr(Table_Name) + u" AND HARIC.SUBE_KODU=SUBE.SUBE_KODU AND KOD = "_s + QuotedSQLStr(Kod) +
        u") WHERE (MERKEZMI <> 'E' OR MERKEZMI IS NULL) AND (SUBE.SUBE_KODU <> 32767) AND SUBE.AKTIF='E'"_s;
    if (businessUnit != AllUnits) statement += Sql(u" AND (SUBE.ISLETME_KODU = %1)", businessUnit);
    TXQuery branches(nullptr);
    for (branches.RecSQL(statement + u" ORDER BY SUBE.SUBE_KODU"_s); !branches.Eof(); branches.Next()) {
        const auto text = [&](QStringView column) { return branches.FieldByName(column)->AsString(); };
        SubeList.append(text(u"SUBE_KODU"));
        const int line =
            cbSubeList->Items()->Add(u"%1 Şube : %2 - %3"_s.arg(text(u"ADI"), SubeList.last(), text(u"UNVAN")));
        cbSubeList->SetChecked(line, !text(u"TABLENAME").isEmpty());
    }
}

void TfrmSubeKisit::Save() {
    TXQuery query(nullptr);
    ConnTransaction transaction;
    for (int line = 0; line < SubeList.size(); ++line) {
        const QString table = QuotedSQLStr(Table_Name);
        const QString code = QuotedSQLStr(Kod);
        // Deleting first clears a row left by an earlier save, so a branch that stays ticked is
        // not inserted twice and an unticked one loses its row.
        query.Execute(u" DELETE FROM TBLKODHARICHAR WHERE TABLENAME = "_s + table + u" AND KOD = "_s + code +
                      u" AND SUBE_KODU = "_s + SubeList[line]);
        if (cbSubeList->Checked(line))
            query.Execute(u" INSERT INTO TBLKODHARICHAR (TABLENAME,KOD,SUBE_KODU) VALUES ("_s + table + u',' + code +
                          u',' + SubeList[line] + u')');
    }
    transaction.Commit();
}

#include "moc_sube_kisit.cpp"
