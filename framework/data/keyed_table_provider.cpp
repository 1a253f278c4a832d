#include "framework/data/keyed_table_provider.h"

#include <QScopeGuard>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "framework/foundation/sql_text.h"

TIntSQLQuery::TIntSQLQuery(TComponent* owner, TDataBaseType database)
    : TComponent(owner), rows_(std::make_unique<TZelvarADOQuery>()), database_(database) {}

TIntSQLQuery::~TIntSQLQuery() = default;

void TIntSQLQuery::SetText(QString& text, const QString& value) {
    if (text == value.trimmed()) return;
    xqClose();
    text = value.trimmed();
}

void TIntSQLQuery::SetFiltered(bool value) {
    if (std::exchange(filtered_, value) != value) xqClose();
}

void TIntSQLQuery::SetMaxRecord(int value) {
    xqClose();
    maxRecord_ = value;
}

void TIntSQLQuery::xqClose() {
    rows_->Close();
    found_ = reversed_ = startsInsideTable_ = fromSearch_ = false;
}

namespace {

QString WithoutTablePrefix(const QString& field) { return field.mid(field.indexOf(u'.') + 1).trimmed(); }

}  // namespace

void TIntSQLQuery::ParseKey() {
    key_.clear();
    for (const QString& part : indexFieldNames_.split(u';', Qt::SkipEmptyParts)) {
        const QString text = part.trimmed();
        const qsizetype blank = text.indexOf(u' ');
        // A field without a direction is ascending. Any direction other than ASC means descending.
        const bool ascending = blank < 0 || SameName(QStringView(text).sliced(blank).trimmed(), u"ASC");
        key_.push_back({.name = WithoutTablePrefix(blank < 0 ? text : text.first(blank)), .ascending = ascending});
    }
}

void TIntSQLQuery::ZelvarOpen() {
    if (tableName_.isEmpty()) throw EZelvarDataBaseException(u"Table name must be set"_s);
    if (indexFieldNames_.isEmpty()) throw EZelvarDataBaseException(u"Index field names must be set"_s);
    if (maxRecord_ < -1) throw EZelvarDataBaseException(u"MaxRecord value must be -1 or greater"_s);
    ParseKey();
    Read(ReadPosition::Open, false);
    tableIsEmpty_ = !found_;
}

void TIntSQLQuery::SetFilterText(const QString& condition) {
    filterText_ = condition;
    Read(ReadPosition::Open, false);
    tableIsEmpty_ = !found_;
}

void TIntSQLQuery::SetOrderFields(const QString& fieldNames, const QString& directions) {
    TStringList names;
    TStringList ways;
    names.SetText(fieldNames);
    ways.SetText(directions);
    order_.clear();
    for (int i = 0; i < names.Count(); ++i)
        order_.push_back(
            {.name = WithoutTablePrefix(names[i]), .ascending = i >= ways.Count() || !SameName(ways[i], u"DESC")});
    Read(ReadPosition::Open, false);
}

// --- SELECT statements ---

// Appends the key to the order that the user chose. Without it, rows with equal values could be skipped or repeated
// between packets.
std::vector<TIntSQLQuery::OrderField> TIntSQLQuery::Order() const {
    std::vector<OrderField> order = order_;
    for (const OrderField& field : key_)
        if (std::ranges::none_of(order, [&](const OrderField& other) { return SameName(other.name, field.name); }))
            order.push_back(field);
    return order;
}

namespace {

bool IsNothing(const Variant& value, TFieldType type) {
    return value.IsNothing() || (IsDateTimeFieldType(type) && value.ToDate() <= EmptyDate);
}

// Adds the seconds that DateToSQL leaves out. Without them a key would find no row, and the next packet would repeat
// rows that have been read.
QString ExactMomentLiteral(TDateTime moment) {
    QString literal = DateToSQL(true, moment);
    const TimeParts time = DecodeTime(moment);
    if (literal.count(u':') != 1 || (time.second == 0 && time.millisecond == 0)) return literal;
    return literal.insert(literal.size() - 1, QString::asprintf(":%02d.%03d", time.second, time.millisecond));
}

QString ValueLiteral(const Variant& value, TFieldType type) {
    switch (type) {
        case ftDate: return DateToSQL(false, value.ToDate());
        case ftTime:
        case ftDateTime:
        case ftTimeStamp: return ExactMomentLiteral(value.ToDate());
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case ftAutoInc:
        case ftLargeint: return QString::number(value.ToInt());
        case ftFloat:
        case ftCurrency:
        case ftBCD:
        case ftFMTBcd: return FloatToDisplayStr(value.ToDouble());
        default: return QuotedSQLStr(value.ToText());
    }
}

}  // namespace

QString TIntSQLQuery::KeyCondition() const {
    QStringList parts;
    for (size_t i = 0; i < searchedFieldCount_; ++i) {
        const OrderField& field = key_[i];
        parts.append(field.name + (IsNothing(field.value, field.type)
                                       ? u" IS  NULL "_s
                                       : u" =  "_s + ValueLiteral(field.value, field.type)));
    }
    return u" ( "_s + parts.join(u" And "_s) + u" ) "_s;
}

// Returns the condition for the rows after, or before, the reference row: their first fields are equal to its fields
// and the next field lies beyond.
QString TIntSQLQuery::ConditionBeyondReferenceRow(bool after) const {
    const std::vector<OrderField> order = Order();
    QStringList groups;
    for (size_t last = order.size(); last-- > 0;) {
        QString group;
        for (size_t i = 0; i < last; ++i) {
            const OrderField& field = order[i];
            group += field.name +
                     (IsNothing(field.value, field.type) ? u" IS  NULL "_s
                                                         : u" = "_s + ValueLiteral(field.value, field.type)) +
                     u" And "_s;
        }
        const OrderField& field = order[last];
        const bool above = field.ascending == after;
        if (IsNothing(field.value, field.type))
            group += above ? field.name + u" IS NOT  NULL "_s : u" 0 = 1 "_s;  // null is the lowest value
        else if (above)
            group +=
                Sql(u"(%1 > %2 And %1 IS NOT  NULL )", Raw(field.name), Raw(ValueLiteral(field.value, field.type)));
        else
            group += Sql(u"(%1 < %2 Or %1 IS  NULL )", Raw(field.name), Raw(ValueLiteral(field.value, field.type)));
        groups.append(u'(' + group + u')');
    }
    return u" ( "_s + groups.join(u" Or "_s) + u" ) "_s;
}

QString TIntSQLQuery::BuildSelect(ReadPosition position, bool reversed) const {
    QStringList conditions;
    if (filtered_ && !filter_.isEmpty()) conditions.append(u" ("_s + filter_ + u')');
    if (position == ReadPosition::Next || position == ReadPosition::Prior)
        conditions.append(u"\r\n"_s + ConditionBeyondReferenceRow(position == ReadPosition::Next));
    if (position == ReadPosition::ExactKey || position == ReadPosition::PartialKey)
        conditions.append(u"\r\n"_s + KeyCondition());
    if (!filterText_.isEmpty()) conditions.append(u"\r\n"_s + filterText_);

    const QString columns = selectedFields_.isEmpty() ? u" * "_s : u' ' + selectedFields_ + u' ';
    QString table = tableName_ + u" With(NoLock) "_s;
    if (database_ != dtMsSQL) {
        QStringList names;
        for (const QString& name : tableName_.split(u',', Qt::SkipEmptyParts))
            names.append(u'"' + name.trimmed().replace(u'.', u"\".\""_s) + u'"');
        table = names.join(u',');
    }
    QString text = u"SELECT "_s + columns + u"FROM "_s + table;
    if (!conditions.isEmpty()) text += u"\r\nWhere "_s + conditions.join(u" And "_s) + u"\r\n"_s;
    text += u' ';
    if (position != ReadPosition::ExactKey) {
        QStringList order;
        for (const OrderField& field : Order()) {
            QString item = field.name + (field.ascending != reversed ? u" ASC"_s : u" DESC"_s);
            // By default Oracle sorts nulls to the other end, but the packets need the same order in every database.
            if (database_ == dtOracle) item += field.ascending != reversed ? u" NULLS FIRST"_s : u" NULLS LAST"_s;
            order.append(item);
        }
        text += u"ORDER BY "_s + order.join(u", "_s);
    }
    if (maxRecord_ < 0) return text;
    const QString limit = QString::number(maxRecord_);
    return database_ == dtOracle ? u"SELECT "_s + columns + u"FROM ("_s + text + u") WHERE ROWNUM <= "_s + limit
                                 : u"SET ROWCOUNT "_s + limit + u"\r\n"_s + text + u"\r\nSET ROWCOUNT 0"_s;
}

// Keeps the loaded rows until the new ones have been read, in case the server doesn't answer. Also keeps them when no
// row follows in that direction.
void TIntSQLQuery::Read(ReadPosition position, bool reversed) {
    QString select = BuildSelect(position, reversed);
    OnGridSQLGenereted(this, select);
    auto rows = std::make_unique<TZelvarADOQuery>();
    rows->Set_xqADOConnection(xqADOConnection());
    rows->SetZelvarSQL(select, IsItWorkPlace, database_);
    try {
        rows->ZelvarOpen();
    } catch (...) {
        // SET ROWCOUNT would also limit the next statements of this connection, so it is reset.
        if (database_ == dtMsSQL && maxRecord_ >= 0 && xqADOConnection() && xqADOConnection()->Connected()) {
            try {
                xqADOConnection()->Execute(u"SET ROWCOUNT 0"_s);
            } catch (const Exception&) {
                xqADOConnection()->Close();
            }
        }
        throw;
    }
    found_ = !rows->IsEmpty();
    if (!found_ && (position == ReadPosition::Next || position == ReadPosition::Prior)) return;
    rows_ = std::move(rows);
    reversed_ = reversed;
    startsInsideTable_ = position != ReadPosition::Open && position != ReadPosition::Last;
    fromSearch_ = IsOlderThanSave = false;
    readAt_ = Now();
    StoreReferenceRow();
}

// Rows that were loaded more than a second ago are read again, so that a user who pages by hand sees what others have
// stored since. Loops and keys that are held down are faster and use the loaded rows.
bool TIntSQLQuery::IsOutdated() const { return Now() - readAt_ > EncodeTime(0, 0, 1); }

void TIntSQLQuery::StoreReferenceRow() {
    const auto store = [this](std::vector<OrderField>& fields) {
        for (OrderField& field : fields) {
            const TField* column = rows_->FindField(field.name);
            if (!column) continue;  // not among the selected fields
            field.type = column->DataType;
            if (found_) field.value = column->Value();
        }
    };
    store(key_);
    store(order_);
}

// --- Moving between rows ---

bool TIntSQLQuery::MoveToNextLoadedRow() {
    rows_->Next();
    return !rows_->Eof();
}

void TIntSQLQuery::ReadNeighbourPacket(ReadPosition position) {
    Read(position, position == ReadPosition::Prior);
    if (found_) return;
    // No row follows in that direction, so the row that was current is read again and stays current.
    searchedFieldCount_ = key_.size();
    Read(ReadPosition::ExactKey, false);
    found_ = false;
    fromSearch_ = true;
}

void TIntSQLQuery::MoveToNeighbourRow(ReadPosition position) {
    if (reversed_ != (position == ReadPosition::Prior) || fromSearch_ || IsOutdated())
        return ReadNeighbourPacket(position);
    found_ = MoveToNextLoadedRow();
    // More rows can follow only if this packet is full.
    if (!found_ && maxRecord_ >= 0 && rows_->RecordCount() >= maxRecord_) ReadNeighbourPacket(position);
}

bool TIntSQLQuery::xqNavigate(TFetchOperation kind) {
    if (tableIsEmpty_) return false;
    switch (kind) {
        case foFirst:
            if (reversed_ || startsInsideTable_ || fromSearch_ || IsOutdated()) {
                Read(ReadPosition::Open, false);
            } else {
                rows_->First();
                found_ = !rows_->IsEmpty();
            }
            break;
        case foLast:
            if (!reversed_ || startsInsideTable_ || fromSearch_ || IsOutdated()) {
                Read(ReadPosition::Last, true);
            } else {
                rows_->First();
                found_ = !rows_->IsEmpty();
            }
            break;
        case foNext: MoveToNeighbourRow(ReadPosition::Next); break;
        case foPrior: MoveToNeighbourRow(ReadPosition::Prior); break;
        default: return found_;
    }
    StoreReferenceRow();
    return found_;
}

int TIntSQLQuery::xqMoveBy(int distance) {
    int moved = 0;
    const TFetchOperation kind = distance > 0 ? foNext : foPrior;
    while (moved != distance && xqNavigate(kind)) moved += distance > 0 ? 1 : -1;
    return moved;
}

bool TIntSQLQuery::FindKey(const std::vector<Variant>& values) {
    // After a search without a result, the next move starts from the row that was current before.
    auto stay = qScopeGuard([this, before = key_] { key_ = before; });
    searchedFieldCount_ = std::min(values.size(), key_.size());
    for (size_t i = 0; i < searchedFieldCount_; ++i)
        key_[i].value = values[i].IsText() && values[i].Text() == u"#Null#" ? Variant::Null() : values[i];
    Read(searchedFieldCount_ == key_.size() ? ReadPosition::ExactKey : ReadPosition::PartialKey, false);
    fromSearch_ = true;
    if (!found_) return false;
    stay.dismiss();
    tableIsEmpty_ = false;
    return true;
}

#include "moc_keyed_table_provider.cpp"
