/*
 * Builds the fields for a list of columns, finds them by name and recycles whole sets within a
 * thread. Obtain takes a set with equal definitions out of the store, or creates one, and points
 * its fields at the data set. KeepForLater resets the fields and puts the set back.
 */
#include "platform/data/field_set.h"

#include <algorithm>
#include <bit>

namespace {

constexpr size_t MaxKeptSets = 24;

// When a thread ends, data sets in other thread-local variables may close after `keptSets` has been destroyed.
constinit thread_local bool isThreadEnding = false;
struct KeptSets {
    ~KeptSets() { isThreadEnding = true; }
    std::vector<std::unique_ptr<FieldSet>> sets;  // the most recent one is at the end
};
thread_local KeptSets keptSets;

}  // namespace

// Each field adds at most two names, so the table is at most half full and a search ends at a free
// place. Three columns give 13, rounded up to 16 places.
FieldSet::FieldSet(const TFieldDefs& definitions)
    : definitions_(definitions), names_(std::bit_ceil(4 * definitions.size() + 1)) {
    for (const TFieldDef& definition : definitions_) {
        TField* field = fields_.emplace_back(new TField(nullptr, definition));
        field->index_ = int(fields_.size()) - 1;
        AddName(definition.Name, field);
    }
    // Short names come second, because AddName keeps the first owner of a name: a column "Name"
    // wins over "T.Name".
    for (TField* field : fields_) {
        const QStringView name = definitions_[size_t(field->index_)].Name;
        if (const qsizetype point = name.lastIndexOf(u'.'); point >= 0) AddName(name.sliced(point + 1), field);
    }
}

FieldSet::~FieldSet() {
    for (TField* field : fields_) delete field;
}

std::unique_ptr<FieldSet> FieldSet::Obtain(TDataSet& dataSet, const TFieldDefs& definitions) {
    std::unique_ptr<FieldSet> set;
    if (!isThreadEnding) {
        const auto found = std::find_if(keptSets.sets.rbegin(), keptSets.sets.rend(),
                                        [&](const auto& each) { return each->definitions_ == definitions; });
        if (found != keptSets.sets.rend()) {
            set = std::move(*found);
            keptSets.sets.erase(std::next(found).base());
        }
    }
    if (!set) set.reset(new FieldSet(definitions));
    for (TField* field : set->fields_) field->dataSet_ = &dataSet;
    return set;
}

void FieldSet::KeepForLater(std::unique_ptr<FieldSet> set) {
    // Returning here destroys the set together with its fields.
    if (isThreadEnding || std::ranges::any_of(set->fields_, &TField::isExcludedFromReuse_)) return;
    for (TField* field : set->fields_) field->Reset(set->definitions_[size_t(field->index_)]);
    if (keptSets.sets.size() == MaxKeptSets) keptSets.sets.erase(keptSets.sets.begin());
    keptSets.sets.push_back(std::move(set));
}

// Returns the index of a name in `names_`, or the free index where it would be stored.
size_t FieldSet::FindPlace(QStringView name) const {
    size_t hash = 0;
    // The bit 0x20 makes "A" (0x41) and "a" (0x61) hash alike, so both spellings start at the same
    // place.
    for (const QChar letter : name) hash = hash * 31 + (letter.unicode() | 0x20);
    const size_t last = names_.size() - 1;
    size_t place = (hash * 0x9E3779B97F4A7C15u >> 32) & last;
    while (names_[place].field && names_[place].text != name && !SameName(names_[place].text, name))
        place = (place + 1) & last;
    return place;
}

void FieldSet::AddName(QStringView name, TField* field) {
    Name& place = names_[FindPlace(name)];
    if (!place.field) place = {name, field};
}

TField* FieldSet::Find(QStringView name) const { return names_[FindPlace(name)].field; }
