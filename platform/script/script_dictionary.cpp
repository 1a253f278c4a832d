/*
 * Stores values by key for scripts and returns them in the order in which they were added.
 * `positions_` leads from a normalized key to a position, and `entries_` from the position to the
 * key and value as the script gave them, so both maps must change together. Deleting a value may
 * run script code that uses this dictionary again. Removal therefore brings both maps up to date
 * before the removed values are deleted.
 */
#include "platform/script/script_dictionary.h"

#include "platform/script/member_names.h"
#include "platform/script/script_array.h"

namespace {

enum Member { Item, AddItem, Exists, Keys, AllItems, Remove, RemoveAll, Count, KeyName, CompareMode };
const char16_t* const names[] = {u"item",   u"add",       u"exists", u"keys", u"items",
                                 u"remove", u"removeall", u"count",  u"key",  u"comparemode"};
// Counts for reading, in the order of the enum; a write adds one for the new value. Item takes 1
// argument to read and 2 to write.
const size_t argumentCounts[] = {1, 2, 1, 0, 0, 1, 0, 0, 1, 0};

}  // namespace

const void* ScriptDictionary::MemberTableKey() const { return &names; }

int ScriptDictionary::FindMember(QStringView name) const { return FindMemberNumber(names, name); }

Variant ScriptDictionary::Invoke(int member, Access access, std::span<Variant> arguments) {
    const bool isPut = access == Access::Put || access == Access::PutObject;
    // Numbers from FindMember begin at 1, the enum at 0. The default member is Item, so d("a")
    // means d.Item("a").
    const int number = member == DefaultMember ? int(Item) : member - 1;
    if (arguments.size() != argumentCounts[number] + isPut) RaiseFault(ScriptFault::WrongArguments);
    // Needed besides the count: `d.Count = 1` has the right number of arguments for a write and
    // would otherwise be carried out as a read.
    if (isPut && number != Item && number != KeyName && number != CompareMode) RaiseFault(ScriptFault::WrongArguments);
    switch (number) {
        case Item: {
            // An unknown key is added, even if the script only reads it.
            Entry* const known = Find(arguments[0]);
            Entry& entry = known ? *known : Add(arguments[0], {});
            if (!isPut) return entry.value;
            entry.value = arguments[1];  // may delete the old value, whose code may remove the entry
            return {};
        }
        case AddItem:
            if (Find(arguments[0])) RaiseFault(ScriptFault::KeyExists);
            Add(arguments[0], arguments[1]);
            return {};
        case Exists: return Find(arguments[0]) != nullptr;
        case Keys: return MakeArray(CollectAll(&Entry::key));
        case AllItems: return MakeArray(CollectAll(&Entry::value));
        // The qualified name means the enumerator; a plain Remove would find the method of the
        // class.
        case ::Remove: Remove(arguments[0]); return {};
        case RemoveAll: ReleaseHeldValues(); return {};
        case Count: return int(entries_.size());
        case KeyName:
            if (!isPut) RaiseFault(ScriptFault::WrongArguments);
            Rename(arguments[0], arguments[1]);
            return {};
        default: break;
    }
    if (!isPut) return int(ignoresCase_);
    // The keys in `positions_` were folded, or not, by the current mode. Changing it with entries
    // present would make them impossible to find, or let "A" and "a" coincide.
    if (!entries_.empty()) RaiseFault(ScriptFault::InvalidCall);
    ignoresCase_ = ToLong(arguments[0]) != 0;
    return {};
}

std::optional<std::vector<Variant>> ScriptDictionary::Items() const { return CollectAll(&Entry::key); }

std::vector<Variant> ScriptDictionary::CollectAll(Variant Entry::*part) const {
    std::vector<Variant> all;
    all.reserve(entries_.size());
    for (const auto& [place, entry] : entries_) all.push_back(entry.*part);
    return all;
}

ScriptDictionary::Key ScriptDictionary::KeyOf(const Variant& key) const {
    using T = Variant::Type;
    switch (key.VarType()) {
        // The kind keeps types apart: the text "1" has kind 1 and the number 1 has kind 0, so they
        // are different keys. Objects are compared by address.
        case T::Text: return {1, 0, ignoresCase_ ? FoldName(key.Text()) : key.Text(), nullptr};
        case T::Object: return {2, 0, {}, key.Object()};
        case T::Empty:
        case T::Null: return {3 + int(key.VarType()), 0, {}, nullptr};
        case T::Array:
        case T::Bytes: RaiseFault(ScriptFault::InvalidCall);
        default: return {0, ToNumber(key), {}, nullptr};
    }
}

ScriptDictionary::Entry* ScriptDictionary::Find(const Variant& key) {
    const auto place = positions_.find(KeyOf(key));
    return place == positions_.end() ? nullptr : &entries_.at(place->second);
}

ScriptDictionary::Entry& ScriptDictionary::Add(const Variant& key, Variant value) {
    // The key must not exist yet, so callers try Find first. Otherwise emplace would keep the old
    // position and the new entry couldn't be reached by its key. Positions aren't reused, even
    // after RemoveAll.
    positions_.emplace(KeyOf(key), nextPosition_);
    return entries_.emplace(nextPosition_++, Entry{key, std::move(value)}).first->second;
}

void ScriptDictionary::Remove(const Variant& key) {
    const auto place = positions_.find(KeyOf(key));
    if (place == positions_.end()) RaiseFault(ScriptFault::ElementNotFound);
    // Takes the entry out without deleting it. It is deleted when the method ends, after
    // `positions_` has been updated too.
    const auto removed = entries_.extract(place->second);
    positions_.erase(place);
}

void ScriptDictionary::Rename(const Variant& key, const Variant& other) {
    const auto place = positions_.find(KeyOf(key));
    if (place == positions_.end()) RaiseFault(ScriptFault::ElementNotFound);
    // This also refuses a new key that equals the old one, such as "A" for "a" while case is
    // ignored.
    if (Find(other)) RaiseFault(ScriptFault::KeyExists);
    const qint64 position = place->second;
    positions_.erase(place);
    positions_.emplace(KeyOf(other), position);
    // The entry keeps its position, so a renamed key stays at its place in the order.
    entries_.at(position).key = other;
}

void ScriptDictionary::ReleaseHeldValues() {
    // The copies keep keys and values alive while the maps are cleared, so that script code run by
    // ReleaseValues finds an empty dictionary.
    std::vector<Variant> values = CollectAll(&Entry::value);
    for (const auto& [place, entry] : entries_) values.push_back(entry.key);
    positions_.clear();
    entries_.clear();
    ReleaseValues(std::move(values));
}
