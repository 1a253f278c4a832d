#pragma once

#include <map>
#include <tuple>

#include "platform/script/script_objects.h"

// The object Scripting.Dictionary: values by key, in the order in which they were added.
class ScriptDictionary final : public ScriptOwnedObject {
public:
    explicit ScriptDictionary(ScriptMachine& machine) : ScriptOwnedObject(machine) {}
    ~ScriptDictionary() override { ReleaseHeldValues(); }

    QString TypeName() const override { return u"Dictionary"_s; }
    int FindMember(QStringView name) const override;
    const void* MemberTableKey() const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;
    std::optional<std::vector<Variant>> Items() const override;  // the keys
    void ReleaseHeldValues() override;

private:
    struct Entry {
        Variant key;
        Variant value;
    };
    // Equal numbers of different types are the same key.
    struct Key {
        int kind;
        double number;
        QString text;
        const void* object;
        bool operator<(const Key& other) const {
            return std::tie(kind, number, text, object) < std::tie(other.kind, other.number, other.text, other.object);
        }
    };

    Key KeyOf(const Variant& key) const;
    Entry* Find(const Variant& key);
    Entry& Add(const Variant& key, Variant value);
    void Remove(const Variant& key);
    void Rename(const Variant& key, const Variant& other);
    std::vector<Variant> CollectAll(Variant Entry::*part) const;

    std::map<qint64, Entry> entries_;  // by position, in the order in which they were added
    std::map<Key, qint64> positions_;
    qint64 nextPosition_ = 0;
    bool ignoresCase_ = false;
};
