#include "framework/foundation/custom_prm.h"

#include "framework/foundation/session_data.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

TOzelPrgParam::~TOzelPrgParam() { ClearItems(); }

// Doesn't use the tree's current record, because worker threads read at the same time.
const TOzelPrgParam::Item* TOzelPrgParam::Find(const QString& recKey) const {
    int index = 0;
    return items_.FindIndex(recKey, index) >= 0 ? &items_.Records(index) : nullptr;
}

QString TOzelPrgParam::GetValue(const QString& recKey) const {
    const Item* item = Find(recKey);
    return item ? item->value : QString();
}

int TOzelPrgParam::GetGrpIntVal(const QString& group, const QString& key) const {
    return int(TextToIntStrict(GetGrpValue(group, key)));
}

double TOzelPrgParam::GetGrpDblVal(const QString& group, const QString& key) const {
    const FormatSettings& format = ProcessFormat();
    return TextToFloatStrict(GetGrpValue(group, key).replace(format.thousandSeparator, format.decimalSeparator));
}

TDateTime TOzelPrgParam::GetGrpDateVal(const QString& group, const QString& key) const {
    return TextToDate(GetGrpValue(group, key));
}

void TOzelPrgParam::SetValue(const QString& recKey, const QString& value) {
    if (items_.FindRecord(recKey))
        items_.CurrentRecord().value = value;
    else
        items_.AddRecord(recKey, {QString(), QString(), value});
}

void TOzelPrgParam::AddPrgItem(const QString& group, const QString& key, const QString& value) {
    const QString recKey = GroupKey(group, key);
    if (!items_.FindRecord(recKey)) items_.AddRecord(recKey, {group, key, value});
}

void TOzelPrgParam::LoadPrgItems() {
    ClearItems();
    try {
        const QString sql = u"SELECT  GRUPKOD, ANAHTAR, DEGER FROM "_s +
                            GetCrossDBTableName(u"ZELVAR"_s, u"PRGOZELPRM"_s) + u"\r\n"_s +
                            BuildPrgOzelParamWhere(QString(), QString());
        const auto rows = SelectRows(sql);
        for (; !rows->Eof(); rows->Next()) {
            const QString group = rows->FieldByName(u"GRUPKOD")->AsString();
            // This group has handles of objects in memory, so a row of the table must not set one.
            if (group != InternalObjectsGroup)
                AddPrgItem(group, rows->FieldByName(u"ANAHTAR")->AsString(), rows->FieldByName(u"DEGER")->AsString());
        }
    } catch (const Exception&) {
        // An older database has no such table; the session then works without special parameters.
    }
}

void TOzelPrgParam::ClearItems() {
    for (int i = 0; i < items_.Count(); ++i)
        if (GetGroups(i) == InternalObjectsGroup) delete ObjectOf(GetValues(i).toInt());
    items_.Clear();
}
