#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/text.h"

class TDataSet;

// Creates or updates the person that the human-resources module keeps for an employee. The table PERSICMATCH says for
// each business unit which column of the card goes to which field of the person, or of an object that the person refers
// to.
class HrTransfer {
public:
    explicit HrTransfer(int businessUnit);

    bool HasFieldMatches() const { return !person_.fields.empty(); }
    // Transfers the employee of a row of HRBORDROJOIN, in the caller's transaction.
    void Transfer(const TDataSet& employee) const;

private:
    struct Node {
        QString id;               // number in the human-resources module's list of fields
        QString column;           // the field's column in the table of the object above
        QString source;           // for a plain field: the payroll column with its value
        QString table;            // for an object: its table
        bool isLookedUp = false;  // an object that is only found by its fields, never written
        std::vector<Node> fields;
    };

    static void AddFieldPath(Node& object, const QStringList& path, const QString& source);
    static void ResolveHrFieldNames(Node& object);
    int FindPerson(const TDataSet& employee) const;
    // Returns the key of the object's row, or 0 if there is none. With `storedKey`, it updates that row instead of
    // inserting one.
    int Write(const Node& object, const TDataSet& employee, std::optional<int> storedKey) const;

    const int businessUnit_;
    Node person_;
};
