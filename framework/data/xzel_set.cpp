/*
 * Carries a query through opening, closing and refreshing, and turns database messages into
 * exceptions with the suite's texts. Each opening ends up in OpenWith, which records the requested
 * lock, runs the before and after events around InternalOpen, and cleans up if a step fails.
 * Changing the SQL text, a login value or the log setting closes the set first, so open rows match
 * the settings they were read with. Reading rows and moving between them are left to the derived
 * class through Move, which reports its position in bof_ and eof_.
 */
#include "framework/data/xzel_set.h"

#include <QGuiApplication>
#include <optional>

#include "framework/data/connection_helpers.h"
#include "framework/data/sql_trace.h"
#include "framework/data/zel_blob_stream.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/error_text.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/controls/screen.h"
#include "platform/data/data_source.h"
#include "platform/runtime/string_list.h"

TXZelSet::TXZelSet(TComponent* owner)
    : TDataSet(owner), DeleteWarning(owner != nullptr), log_(owner != nullptr), sql_(std::make_unique<TStringList>()) {
    // SetOptions edits these lines too, so switching an option also closes the set.
    sql_->OnChange = [this](TObject*) { Close(); };
}

TXZelSet::~TXZelSet() = default;

// A host of blanks counts as none and gives way to the session's host.
QString TXZelSet::DBHostName() const {
    return login_.host.trimmed().isEmpty() && ThreadSession ? ThreadSession->DB_HostName() : login_.host;
}

// The query's own id wins. Without one, the session supplies its QvAppName when the bridge is
// active, or else the main form's handle as decimal text.
QString TXZelSet::IPSSessionId() const {
    if (!login_.sessionId.isEmpty() || !ThreadSession) return login_.sessionId;
    return IsBridgeActive() ? ThreadSession->QvAppName() : QString::number(ThreadSession->MainFormHandle());
}

TDataSource* TXZelSet::DataSource() const { return masterLink_ ? masterLink_->DataSource() : nullptr; }

void TXZelSet::SetDataSource(TDataSource* source) {
    // A set that followed itself would react to its own moves.
    if (source && source->DataSet() == this) return;
    if (!masterLink_) masterLink_ = std::make_unique<TDataLink>();
    masterLink_->SetDataSource(source);
}

std::unique_ptr<QIODevice> TXZelSet::CreateBlobStream(TField* Field, TBlobStreamMode Mode) {
    return std::make_unique<TZelBlobStream>(Field, Mode);
}

// Does nothing on an open set, so the lock is not requested either. Close the set first if the
// lock is needed.
void TXZelSet::Open(const QString& LockTableName, const QString& LockWhereStatment) {
    if (!Active()) OpenWith({LockTableName.trimmed(), LockWhereStatment.trimmed()});
}

void TXZelSet::OpenWith(Lock lock) {
    // Each opening replaces the lock. An ordinary one passes an empty lock, so that of an earlier
    // opening is not repeated.
    lock_ = std::move(lock);
    // Shows the busy cursor only for queries that belong to a window. Others are opened by the thousand, and the cursor
    // would flicker.
    std::optional<BusyCursor> busy;
    if (Owner() && InWindowThread() && qGuiApp && ThreadSession && !ThreadSession->IsTerminalServer()) busy.emplace();
    try {
        DoBeforeOpen();
        InternalOpen();
    } catch (...) {
        refreshing_ = false;  // so that InternalClose removes the fields of this select
        InternalClose();
        throw;
    }
    // Must be reset before the next check, because InternalClose keeps the fields while the flag
    // is set. On this path DoAfterOpen does not run.
    refreshing_ = false;
    // A statement without a result leaves the set closed.
    if (FieldCount() == 0) return InternalClose();
    SetState(TDataSetState::Browse);
    DoAfterOpen();
}

void TXZelSet::SetActive(bool active) {
    if (IsLoading() || active == Active()) return TDataSet::SetActive(active);
    if (active) {
        const SqlTrace trace(
            u"[SQL]"_s, [this] { return sql_->Text(); }, [this] { return ParamListText(); });
        OpenWith({});
    } else {
        DoBeforeClose();
        SetState(TDataSetState::Inactive);
        InternalClose();
        bof_ = eof_ = false;
        DoAfterClose();
    }
}

void TXZelSet::DoBeforeOpen() {
    // Cleared first, so that after the opening LastErr describes this attempt and not an earlier
    // one.
    LastErr = {};
    TDataSet::DoBeforeOpen();
    // Runs inside the try block of OpenWith, so a missing name takes the same cleanup path as a
    // failed select.
    if (login_.type == dtMsSQL && login_.name.trimmed().isEmpty()) RaiseDBError(GetTextById(-1409));
}

void TXZelSet::ReFresh() {
    if (!Active()) return;
    // The destructor resets the flag even if Close throws before OpenWith is reached.
    struct Refreshing {
        explicit Refreshing(bool& flag) : flag(flag) { flag = true; }
        ~Refreshing() { flag = false; }
        bool& flag;
    } refreshing(refreshing_);
    Close();
    Open();
}

namespace {
// The marker is part of the SQL text, so replacing the text also replaces the options.
QString OptionMarker(TXQOption option) {
    switch (option) {
        case xqoExternalDeleteSupport: return u"--XQueryOptionExternalDeleteSupport"_s;
        case xqoNoDovizConvert: return u"--XQueryOptionNoDovizConvert"_s;
        case xqoSelectedFields: return u"--XQueryOptionSelectedFields"_s;
        default: return {};
    }
}
}  // namespace

bool TXZelSet::GetOptions(TXQOption option) const { return sql_->IndexOf(OptionMarker(option)) >= 0; }

void TXZelSet::SetOptions(TXQOption option, bool value) {
    const int line = sql_->IndexOf(OptionMarker(option));
    if (value && line < 0) sql_->Add(OptionMarker(option));
    if (!value && line >= 0) sql_->Delete(line);
}

void TXZelSet::SetLog(bool value) {
    if (value == log_) return;
    Close();
    log_ = value;
}

// Unlike SetLog, this leaves an open set open.
void TXZelSet::DirectLog(bool value) { log_ = value && ThreadSession && ThreadSession->Log_Tutulacak() == u'E'; }

void TXZelSet::Next(bool CheckEOF) {
    if (!eof_) Move(foNext);
    // If the move has run past the last row, Last() returns to it. Prior does the same at the
    // other end with First().
    if (CheckEOF && eof_) Last();
}

void TXZelSet::Prior(bool CheckBOF) {
    if (!bof_) Move(foPrior);
    if (CheckBOF && bof_) First();
}

void TXZelSet::AfterMove() {
    SetState(TDataSetState::Browse);
    Notify(DataEvent::DataSetChange);
}

// An unknown name gives false.
bool TXZelSet::IsExtraField(QStringView fieldName) const {
    const TField* field = FindField(fieldName);
    return field && field->FieldKind == TFieldKind::InternalCalc && field->Tag == -1;
}

void TXZelSet::ConfirmDelete() const {
    constexpr int yes = 6;
    if (DeleteWarning && ShowMessageBox(GetTextById(-1398), 1) != yes) Abort();
}

// Fills LastErr before anything is thrown, then tests the kinds of error from the most specific to
// the general: row-level security, trigger, duplicate key or foreign key, anything else.
void TXZelSet::RaiseDBError(const QString& Mes, TADOConnection* connection, const QString& SQL) {
    const QString lineBreak = u"\r\n"_s;
    LastErr.ErrMes = Mes;
    LastErr.ErrSQL = SQL.isEmpty() ? sql_->Text() : SQL;
    QString context = u"DBQuery : "_s + Name();
    if (!LastErr.ErrSQL.isEmpty()) context += lineBreak + u"SQL : "_s + LastErr.ErrSQL;
    MarkAsErrorDetail(context);

    const TDataBaseType database = ThreadSession ? ThreadSession->DataBaseType() : login_.type;
    if (IsDBErrorKind(11, Mes))
        throw EANSDBError(database == dtOracle ? u"Satır bazında güvenlik kısıtlamalarına uygun kayıt girmelisiniz."_s
                                               : GetTextById(-5964));
    if (IsDBErrorKind(12, Mes)) {
        // The text of a database trigger stands between the error's marker and the server's own message.
        const QString text =
            database == dtOracle
                ? Mes.sliced(std::min<qsizetype>(10, Mes.size())).section(u"ORA-06512:"_s, 0, 0).trimmed()
                : Mes.sliced(std::min<qsizetype>(15, Mes.size())).trimmed();
        if (database != dtOracle) LastErr.ErrMes = GetTextById(-1598) + lineBreak + text;
        throw EANSDBError(text);
    }
    const bool foreignKey = IsDBErrorKind(0, Mes) || IsDBErrorKind(1, Mes);
    // Without a connection the host can't be asked for a description, so a foreign key error is
    // then raised with the server's own message.
    if (!connection || !foreignKey) {
        if (IsDBErrorKind(20, Mes) || IsDBErrorKind(13, Mes))
            throw EDuplicateKeyError(GetTextById(-5490) + lineBreak + lineBreak + context);
        throw EZelDataBaseError(context + lineBreak + Mes);
    }
    const std::optional<ForeignDescription> foreign = CallForeignDescription(connection, Mes);
    // The server's message is not part of this exception, but stays in LastErr.ErrMes.
    if (!foreign || foreign->description.isEmpty()) throw EZelDataBaseError(context);
    // Kinds 0 to 3 select the texts -5491 to -5494, so kind 2 gives -5493. Other kinds get no
    // heading.
    const QString heading =
        foreign->kind >= 0 && foreign->kind <= 3 ? GetTextById(-5491 - foreign->kind) + lineBreak : QString();
    throw EForeignKeyError(heading + foreign->description + lineBreak + context);
}

#include "moc_xzel_set.cpp"
