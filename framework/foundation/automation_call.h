#pragma once

#include <functional>
#include <span>
#include <tuple>
#include <type_traits>

#include "platform/script/script_array.h"

// Calls C++ functions with the arguments of a script, converted to the functions' parameter types.

template <class T>
Variant ToAutomation(T&& value) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_enum_v<Plain>)
        return int(value);
    else if constexpr (std::is_integral_v<Plain> && !std::is_same_v<Plain, bool> && sizeof(Plain) <= 4)
        return int(value);
    else if constexpr (std::is_convertible_v<Plain, std::shared_ptr<AutomationObject>>)
        return Variant(std::shared_ptr<AutomationObject>(std::forward<T>(value)));
    else
        return Variant(std::forward<T>(value));
}

template <class T>
struct IsSharedObject : std::false_type {};
template <class T>
struct IsSharedObject<std::shared_ptr<T>> : std::is_base_of<AutomationObject, T> {};

template <class Parameter>
decltype(auto) FromAutomation(Variant& argument) {
    using Plain = std::remove_cvref_t<Parameter>;
    if constexpr (std::is_same_v<Plain, Variant>) {
        return static_cast<Variant&>(argument);
    } else if constexpr (std::is_same_v<Plain, QString>) {
        return ToScriptText(argument);
    } else if constexpr (std::is_same_v<Plain, bool>) {
        return ToBoolean(argument).Whole() != 0;
    } else if constexpr (std::is_floating_point_v<Plain>) {
        return Plain(ToNumber(argument));
    } else if constexpr (std::is_integral_v<Plain>) {
        const int value = ToLong(argument);
        if (!std::in_range<Plain>(value)) RaiseFault(ScriptFault::Overflow);
        return Plain(value);
    } else if constexpr (std::is_enum_v<Plain>) {
        return Plain(ToLong(argument));
    } else {
        static_assert(IsSharedObject<Plain>::value, "a script has no value of this type");
        if (!argument.IsObject()) RaiseFault(ScriptFault::ObjectRequired, DescribeValue(argument));
        const auto object = std::dynamic_pointer_cast<typename Plain::element_type>(argument.ToObject());
        if (!object && argument.Object()) RaiseFault(ScriptFault::TypeMismatch);
        return Plain(object);
    }
}

// The parameter types of a function. A lambda's first one is the object that it works on.
template <class Function>
struct AutomationParameters : AutomationParameters<decltype(&Function::operator())> {};
template <class Result, class... Types>
struct AutomationParameters<Result (*)(Types...)> {
    using Types_ = std::tuple<Types...>;
};
template <class Result, class Class, class... Types>
struct AutomationParameters<Result (Class::*)(Types...)> {
    using Types_ = std::tuple<Types...>;
};
template <class Result, class Class, class... Types>
struct AutomationParameters<Result (Class::*)(Types...) const> {
    using Types_ = std::tuple<Types...>;
};

template <class Function, class Self>
Variant CallWithArguments(const Function& function, Self& self, std::span<Variant> arguments) {
    const auto call = [&](auto&&... values) -> Variant {
        if constexpr (std::is_void_v<decltype(std::invoke(function, self,
                                                          std::forward<decltype(values)>(values)...))>) {
            std::invoke(function, self, std::forward<decltype(values)>(values)...);
            return {};
        } else {
            return ToAutomation(std::invoke(function, self, std::forward<decltype(values)>(values)...));
        }
    };
    if constexpr (std::is_invocable_v<Function, Self&, std::span<Variant>>) {
        return call(arguments);
    } else if constexpr (std::is_invocable_v<Function, Self&, const Variant&>) {
        if (arguments.size() != 1) RaiseFault(ScriptFault::WrongArguments);
        return call(std::as_const(arguments[0]));
    } else {
        // A lambda has the object as its first parameter, a method has not.
        using Types = typename AutomationParameters<Function>::Types_;
        constexpr size_t first = std::is_member_function_pointer_v<Function> ? 0 : 1;
        constexpr size_t count = std::tuple_size_v<Types> - first;
        if (arguments.size() != count) RaiseFault(ScriptFault::WrongArguments);
        return [&]<size_t... i>(std::index_sequence<i...>) {
            return call(FromAutomation<std::tuple_element_t<i + first, Types>>(arguments[i])...);
        }
        (std::make_index_sequence<count>());
    }
}
