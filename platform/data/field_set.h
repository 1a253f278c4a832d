#pragma once

#include "platform/data/field.h"

// The fields of an open data set, with their names.
// A run over all employees opens the same wide select thousands of times, and creating its fields would take longer
// than reading its rows. So when a data set closes and nothing else can refer to its fields, they are kept for the
// thread's next data set with the same columns.
class FieldSet {
public:
    static std::unique_ptr<FieldSet> Obtain(TDataSet& dataSet, const TFieldDefs& definitions);
    static void KeepForLater(std::unique_ptr<FieldSet> set);
    ~FieldSet();

    const std::vector<TField*>& Fields() const { return fields_; }
    TField* Find(QStringView name) const;

private:
    explicit FieldSet(const TFieldDefs& definitions);
    void AddName(QStringView name, TField* field);
    size_t FindPlace(QStringView name) const;

    struct Name {
        QStringView text;  // points into `definitions_`
        TField* field = nullptr;
    };
    const TFieldDefs definitions_;
    std::vector<TField*> fields_;
    std::vector<Name> names_;  // a hash table, most of whose places stay free
};
