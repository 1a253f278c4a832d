/*
 * Puts the lines of a batch into staging rows instead of the ledger. TLegacyProvider works without
 * GUIDs: it cancels earlier rows as soon as the old record is processed and writes the new lines
 * in a later step. TOfflineARProvider first only collects, namely the log statement, the planned
 * cancellations, the old lines or marker and the GUID. DoWriteAccList then writes all of it in a
 * fixed order and clears it. Both hand the finished line to CallMuhagecProc.
 */
#include "framework/vouchers/staging_providers.h"

#include <QScopeGuard>

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/vouchers/account_helpers.h"
#include "platform/runtime/clock.h"

namespace {

constexpr int MaxLogMessageLength = 50;

TZDSVal StagingDecimals() { return GetUserDecimals(13, 1); }

// Returns the line's amount with the sign that reverses it.
double ReversalAmount(const TMuhXQuery& row) {
    const QString kind = row.TextOf(u"MGECDK");
    // A debit of 100 (BA 1) gives -100 here. The kinds DD, KB, CA and SA return that as it is, KA,
    // CB and SB return 100, and an unknown kind returns 0.
    const double undone = row.TextOf(u"BA") == u"1" ? -row.AmountOf(u"TUTAR") : row.AmountOf(u"TUTAR");
    if (kind == u"KA" || kind == u"CB" || kind == u"SB") return -undone;
    return kind == u"KB" || kind == u"CA" || kind == u"SA" || kind == u"DD" ? undone : 0;
}

}  // namespace

// --- Rows without a GUID

void TLegacyProvider::DoProcessOldRecord(const QString& key) {
    const QString table = setup_.FromTable ? u"TBLMUHAGEC"_s : u"MUHAGEC"_s;
    const QString live = Sql(u"WHERE %1 AND KAYITTIPI IN (1,2,5)", Raw(KeyConditionInBranch(key)));
    try {
        FOldRecFound = HasStagedRows(table, live);
        // FOldRecFound reports earlier rows even when they are kept. For a second record they are
        // cancelled only if the key is bound to a branch.
        if (FOldRecFound && (IsBranchBound(key) || !ForSecondRec)) query_.Execute(CancelStagedRowsSql(table, live));
    } catch (const Exception& error) {
        // A failed search or cancellation is reported as a warning, and its message stays in
        // FLastError.
        RaiseWarning(FLastError = error.Message());
    }
}

void TLegacyProvider::DoProcessNewRecord() {
    if (AccList.empty()) return;
    Write([this] {
        const TZDSVal decimals = StagingDecimals();
        const std::optional<QString> operationType = FindOperationType();
        const TBasisZelForm* form = FindActiveModuleForm();
        // Works on copies, so rounding and account mapping do not change AccList.
        for (Enteg_rec line : AccList) {
            if (line.KayitTipi != StagedLog && !HasAmount(line)) continue;
            RoundInGeneralProductLine(line, decimals);
            // The operation type replaces the reference code, except on DD lines that bring their
            // own.
            if (operationType && (line.MGecDK != u"DD" || line.RefKod.isEmpty())) line.RefKod = *operationType;
            MapAccount(line);
            if (line.modulchoice.isEmpty() && form) line.modulchoice = form->Caption();
            // Payroll lines get one fixed document type, and whatever number, date and payment the
            // caller gave is dropped.
            if (Session().ZelvarPrg() == npMirvalen) {
                line.Belge_Tipi = PayrollDocumentType.toString();
                line.Belge_No = line.Odeme_Turu = {};
                line.Belge_Tarih = NoBookDate;
            }
            StageLine(line);
        }
    });
}

// Writes one log row for each line of the batch, so an empty batch logs nothing. Fields that are
// not set here, such as the key, keep the line's values.
void TLegacyProvider::DoProcessLogRecord(const QString& message) {
    if (AccList.empty()) return;
    Write([&] {
        for (Enteg_rec line : AccList) {
            line.KayitTipi = StagedLog;
            line.Aciklama = message.left(MaxLogMessageLength);
            line.MGecDK = u"DD"_s;
            line.Ks_Kod = u"00"_s;
            line.yontem = u'E';
            line.Tarih = Today();
            StageLine(line);
        }
    });
}

void TLegacyProvider::StageLine(const Enteg_rec& line) {
    try {
        CallMuhagecProc(line);
    } catch (Exception& error) {
        // Caught by reference, so the same exception goes on with the line's own text in place of
        // the technical message.
        if (!line.CustomErrorDesc.isEmpty()) error.SetMessage(line.CustomErrorDesc);
        throw;
    }
}

// --- Rows with a GUID

void TOfflineARProvider::DoProcessLogRecord(const QString& message) {
    if (message.isEmpty()) return;
    const TBasisClass& session = Session();
    LogSqlStr = Sql(
        u"INSERT INTO MUHAGEC (sube_kodu, MGECDK, KS_KOD, TARIH, ACIKLAMA, KULL_ID, EVRAKTARIHI, ENTEGREFKEY, "
        u"KAYITTIPI, "
        "MODULCHOICE, YONTEM, KAYITTARIHI,KAYITYAPANKUL,ONAYTIPI,ONAYNUM) VALUES (%1,'DD','00',%2,%3,%4,%2,'',5,%5,'E',"
        "%6,%7,'',0)",
        FSubeKodu.toInt(), SqlDate(Today()), message.left(MaxLogMessageLength), session.Zelvar_User(),
        session.Zelvar_Menu_Baslik().left(30), SqlDate(Now(), true), session.Zelvar_User_Name());
}

void TOfflineARProvider::DoReverseOldRecords(const QString& key) {
    const bool wasWaiting = PlanCancellingStagedRows(key, true);
    Enteg_rec line;
    InitEntegRec(line);
    TMuhXQuery& row = query_;
    // Takes only the entries (D) of the latest revision. Older revisions and reversals (T) are
    // passed over, so nothing is reversed twice.
    row.Find(
        Sql(u"SELECT * FROM TBLMUHFIS WHERE %1 AND ISLEMSIRANO = (SELECT MAX(ISLEMSIRANO) FROM TBLMUHFIS WHERE %1) "
            "AND KAYITSEKLI = 'D' ORDER BY FISNO, SIRA",
            Raw(KeyCondition(key))));
    for (; !row.Eof(); row.Next()) {
        line.MGecDK = row.TextOf(u"MGECDK");
        line.GUID = row.TextOf(u"GUID");
        line.KayitSekli = u'T';
        // If the ledger's latest revision is 3, the reversal gets 4. WriteLines then reads the
        // highest staged number, so the new entries share it and differ by D and T.
        line.IslemSiraNo = row.NumberOf(u"ISLEMSIRANO") + 1;
        line.Ks_Kod = u"00"_s;
        line.Tarih = row.DateOf(u"TARIH");
        line.Kod = row.TextOf(u"HES_KOD");
        line.Aciklama = row.TextOf(u"ACIKLAMA");
        line.Miktar = row.AmountOf(u"MIKTAR");
        line.Tutar = ReversalAmount(row);
        line.EvrakTarihi = row.DateOf(u"EVRAKTARIHI");
        line.MuhRefKod = row.TextOf(u"REF_KOD");
        line.EntegrefKey = key;
        line.KayitTipi = StagedChanged;
        line.Doviz_Tipi = row.NumberOf(u"DOVIZTIP");
        line.DovTut = row.AmountOf(u"DOVIZTUT");
        line.Update_kodu = row.LetterOf(u"UPDATEKODU");
        line.yontem = row.LetterOf(u"YONTEM");
        line.proje_kodu = row.TextOf(u"PROJE_KODU");
        OldList.push_back(line);
        // Kept for WriteLines, so that the new lines stay with the voucher that is reversed.
        ARGuid = line.GUID;
    }
    FOldRecFound = wasWaiting || !OldList.empty();
    // Separate from FOldRecFound: this tells whether the next write has old rows to handle.
    SetProcessOld(WillCancelStagedRows() || !OldList.empty());
}

// Writes a new marker for a posted voucher that is to be replaced. Its earlier marker is cancelled with the other
// waiting rows, and the new rows may have another key or be missing.
void TOfflineARProvider::DoReplaceOldRecords(const QString& key) {
    FOldRecFound = PlanCancellingStagedRows(key, false);
    if (query_.Find(Sql(u"SELECT FISNO, ACIKLAMA, ENTEGREFKEY FROM TBLMUHFIS WHERE %1", Raw(KeyCondition(key))))) {
        FOldRecFound = true;
        Enteg_rec marker;
        InitEntegRec(marker);
        // The marker is stored as a log row without amounts. Its description joins number and text
        // of the posted voucher.
        marker.KayitTipi = StagedLog;
        marker.MGecDK = u"DD"_s;
        marker.Ks_Kod = u"00"_s;
        marker.Tarih = marker.EvrakTarihi = Today();
        marker.Aciklama = query_.TextOf(u"FISNO") + u" / "_s + query_.TextOf(u"ACIKLAMA");
        marker.EntegrefKey = query_.TextOf(u"ENTEGREFKEY");
        OldList.push_back(marker);
        ARGuid = FindVoucherGuid(marker.EntegrefKey, u"TBLMUHFIS"_s);
    }
    SetProcessOld(WillCancelStagedRows() || !OldList.empty());
}

void TOfflineARProvider::DoWriteAccList() {
    // Runs on every way out, also when Write throws. Otherwise the next batch would write this
    // one's old lines or reuse its GUID.
    const auto ended = qScopeGuard([this] {
        OldList.clear();
        LogSqlStr = ARGuid = {};
        ClearAccList();
        SetProcessOld(false);
    });
    Write([this] {
        if (!LogSqlStr.isEmpty()) query_.Execute(LogSqlStr);
        if (IsProcessOldActive()) {
            // Must precede the rows below. The cancellation selects by key and could otherwise
            // also hit the rows just written.
            CancelStagedRows();
            for (const Enteg_rec& line : OldList) WriteStagingRow(line);
        }
        // Without new lines, the old record is still cancelled or reversed.
        if (!AccList.empty()) WriteLines();
    });
}

void TOfflineARProvider::WriteLines() {
    // The first line's key stands for the whole batch.
    const QString key = AccList.front().EntegrefKey;
    // A voucher that was written directly since then may have another GUID than the cancelled rows, so it is searched
    // first.
    if (ARGuid.isEmpty()) ARGuid = FindVoucherGuid(key, u"TBLMUHFIS"_s);
    if (ARGuid.isEmpty()) ARGuid = FindVoucherGuid(key, TableName());
    // Must be noted before a new GUID is made, since after that ARGuid is no longer empty.
    const bool isKnown = !ARGuid.isEmpty();
    if (!isKnown) ARGuid = NewGuidText();
    const Raw guidCondition{Sql(u"GUID = %1", ARGuid)};
    // A new GUID cannot occur in the ledger, so in that case the voucher is searched by its key.
    const bool isPosted =
        query_.Find(Sql(u"SELECT GUID FROM TBLMUHFIS WHERE %1", isKnown ? guidCondition : Raw(KeyCondition(key))));
    // Also counts the reversal rows that DoWriteAccList has just written for this GUID.
    query_.Find(Sql(u"SELECT MAX(ISLEMSIRANO) SON, COUNT(*) ADET FROM MUHAGEC WHERE %1", guidCondition));
    const int revision = query_.NumberOf(u"SON");
    const bool wasStaged = query_.NumberOf(u"ADET") > 0;
    // A posted voucher decides first: its rows are changes when reversing and replacements
    // otherwise. If nothing is posted and no old record is active, the line is new. In the
    // remaining case, rows already staged under the GUID make it a change.
    const auto stateOf = [&](const Enteg_rec& line) {
        if (isPosted) return IsInverse ? StagedChanged : StagedReplacing;
        if (!IsProcessOldActive()) return StagedNew;
        return IsInverse || wasStaged || line.KayitTipi == StagedChanged ? StagedChanged : StagedReplacing;
    };

    const TZDSVal decimals = StagingDecimals();
    const std::optional<QString> operationType = FindOperationType(true);
    for (Enteg_rec line : AccList) {
        // Log lines are written as they came, without GUID, revision or a check of amounts.
        if (line.KayitTipi != StagedLog) {
            if (!HasAmount(line)) continue;
            RoundInGeneralProductLine(line, decimals);
            // Unlike in TLegacyProvider, a found operation type also replaces the reference code
            // of DD lines.
            line.RefKod = operationType.value_or(line.RefKod);
            MapAccount(line);
            line.GUID = ARGuid;
            line.IslemSiraNo = revision;
            line.KayitSekli = u'D';
            line.KayitTipi = stateOf(line);
        }
        WriteStagingRow(line);
    }
}

// Old lines, markers and new lines all pass through here, so the branch is set in one place.
void TOfflineARProvider::WriteStagingRow(Enteg_rec line) {
    // Only sessions of the general product line have a branch.
    line.Sube_Kodu = ConnectInfo() || Session().ZelvarPrg() != npProf ? FSubeKodu : Session().GetValue();
    CallMuhagecProc(line);
}
