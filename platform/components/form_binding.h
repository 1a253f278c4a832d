#pragma once

#include "platform/components/collection.h"
#include "platform/components/form_resource.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/string_list.h"

// Templates for the sources that the build makes from form resources. They let the compiler check each name and value
// of a resource; its errors show the file and line of the resource.

// The type of a published property: that of its data member, or of its getter's result.
template <class Member>
struct PublishedType;
template <class T, class C>
struct PublishedType<T C::*> : std::remove_cvref<T> {};
template <class T, class C>
struct PublishedType<T (C::*)()> : std::remove_cvref<T> {};
template <class T, class C>
struct PublishedType<T (C::*)() const> : std::remove_cvref<T> {};
template <class T, class C>
struct PublishedType<T (C::*)() const noexcept> : std::remove_cvref<T> {};
template <class Member>
using PublishedTypeOf = typename PublishedType<Member>::type;

// HeldClass is the class of the object that a property holds, ItemClass that of the items in a collection.
template <class Member>
using HeldClass = std::remove_pointer_t<PublishedTypeOf<Member>>;
template <class Member>
using ItemClass = typename HeldClass<Member>::ItemType;

template <class T>
constexpr bool IsFormEvent = std::is_base_of_v<EventBase, T>;

template <class T>
concept KnownClass = requires {
    sizeof(T);
};

template <class Member, class T = PublishedTypeOf<Member>>
constexpr bool TakesText = std::is_same_v<T, QString> || std::is_same_v<T, QChar> || std::is_same_v<T, Variant>;
template <class Member, class T = PublishedTypeOf<Member>>
constexpr bool TakesBoolean = std::is_same_v<T, bool> || std::is_same_v<T, Variant>;
template <class Member, class T = PublishedTypeOf<Member>>
constexpr bool TakesNumber =
    (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T> || std::is_same_v<T, Variant>;
template <class Member, class T = PublishedTypeOf<Member>>
constexpr bool TakesSet = requires {
    typename T::enum_type;
};
template <class Member>
constexpr bool TakesItems = std::is_base_of_v<TCollection, HeldClass<Member>>;
template <class Member>
constexpr bool TakesComponent = std::is_base_of_v<TComponent, HeldClass<Member>>;

template <class T>
T* FormPart(TComponent* component) {
    auto* part = dynamic_cast<T*>(component);
    if (component && !part)
        throw EComponentError(
            u"%1 is a %2, which does not fit the form"_s.arg(component->Name(), component->ClassName()));
    return part;
}

template <class T>
void SetFormField(T*& field, TComponent* component) {
    field = FormPart<T>(component);
}
