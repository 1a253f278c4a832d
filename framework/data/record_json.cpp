/*
 * Turns the current row into JSON text by choosing a number, boolean or text member for each field
 * according to its data type.
 */
#include "framework/data/record_json.h"

#include "platform/data/dataset.h"
#include "platform/services/json.h"

QString RecordToJsonText(const TDataSet& query) {
    Json record = Json::object();
    for (const TField* field : query.Fields()) {
        Json& member = record[field->FieldName.toStdString()];
        switch (field->DataType) {
            case ftSmallint:
            case ftInteger:
            case ftWord:
            case ftBytes: member = field->AsInteger(); break;
            case ftBoolean: member = field->AsBoolean(); break;
            case ftFloat: member = field->AsFloat(); break;
            case ftDate:
            case ftTime:
            case ftDateTime:
                // The member already exists, because operator[] inserted it as null, so a date of
                // zero must be erased, not just skipped. The reference is invalid after that.
                if (field->AsDateTime() > 0)
                    member = field->AsString();
                else
                    record.erase(field->FieldName.toStdString());
                break;
            default: member = field->AsString();
        }
    }
    return JsonText(record);
}
