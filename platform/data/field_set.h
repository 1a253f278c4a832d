#pragma once

#include "platform/data/field.h"

// The fields of an open data set, with their names.
//
// A run over all employees opens the same wide select thousands of times, and making its fields would take longer
// than reading its rows. So a set that nobody can know any more waits for the thread's next one of the same columns.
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
        QStringView text;  // within the definitions
        TField* field = nullptr;
    };
    const TFieldDefs definitions_;
    std::vector<TField*> fields_;
    std::vector<Name> names_;  // by hash; most places stay free
};
