#pragma once

#include "runtime/core/Value.h"

#include <concepts>
#include <functional>
#include <optional>

namespace zumo {

/// Visits the fields of a record, which lists them once:
///
///     void fields(Fields& f) override {
///         SlotsVO::fields(f);
///         f("room_id", room_id)("coins", coins);
///     }
///
/// The same list sends the record, fills it from an answer and finds a field by its name.
class Fields {
public:
    virtual ~Fields() = default;

    template<class T>
    Fields& operator()(std::string_view name, T& field) {
        visit(
            name, [&] { return toValue(field); }, [&](const Value& value) { fromValue(value, field); });
        return *this;
    }

protected:
    using Get = std::function<Value()>;
    using Set = std::function<void(const Value&)>;
    virtual void visit(std::string_view name, const Get& get, const Set& set) = 0;

private:
    template<class T>
    static Value toValue(T& field);
    template<class T>
    static void fromValue(const Value& value, T& field);
};

/// Anything that lists its fields.
template<class T>
concept HasFields = requires(T& record, Fields& fields) {
    record.fields(fields);
};

/// All fields as a record, in the order of their list.
template<HasFields T>
Value fieldsOf(T& record);
/// Takes over the members of `source` that the record has a field for; the others keep their values.
template<HasFields T>
void fillFields(T& record, const Value& source);
/// Reads or writes one field by its name. A name that the record does not have reads as missing; writing it is false.
template<HasFields T>
Value fieldNamed(T& record, std::string_view name);
template<HasFields T>
bool setFieldNamed(T& record, std::string_view name, const Value& value);

namespace detail {
struct CollectFields final : Fields {
    Value record = Value::record();
    void visit(std::string_view name, const Get& get, const Set&) override { record.set(name, get()); }
};
struct FillFields final : Fields {
    explicit FillFields(const Value& source) : source(source) {}
    const Value& source;
    void visit(std::string_view name, const Get&, const Set& set) override {
        if (source.has(name)) set(source[name]);
    }
};
struct OneField final : Fields {
    OneField(std::string_view name, const Value* replacement) : name(name), replacement(replacement) {}
    std::string_view name;
    const Value* replacement;
    Value value;
    bool found = false;
    void visit(std::string_view other, const Get& get, const Set& set) override {
        if (other != name) return;
        found = true;
        if (replacement)
            set(*replacement);
        else
            value = get();
    }
};
template<class T>
struct IsOptional : std::false_type {};
template<class T>
struct IsOptional<std::optional<T>> : std::true_type {};
template<class T>
struct IsList : std::false_type {};
template<class T>
struct IsList<std::vector<T>> : std::true_type {};
template<class T>
concept RefToRecord = requires(T& ref) {
    {ref.get()};
    requires HasFields<std::remove_reference_t<decltype(*ref.get())>>;
};
} // namespace detail

template<HasFields T>
Value fieldsOf(T& record) {
    detail::CollectFields collect;
    record.fields(collect);
    return collect.record;
}
template<HasFields T>
void fillFields(T& record, const Value& source) {
    detail::FillFields fill(source);
    record.fields(fill);
}
template<HasFields T>
Value fieldNamed(T& record, std::string_view name) {
    detail::OneField one(name, nullptr);
    record.fields(one);
    return one.value;
}
template<HasFields T>
bool setFieldNamed(T& record, std::string_view name, const Value& value) {
    detail::OneField one(name, &value);
    record.fields(one);
    return one.found;
}

template<class T>
Value Fields::toValue(T& field) {
    if constexpr (detail::IsOptional<T>::value) {
        return field ? toValue(*field) : Value(nullptr);
    } else if constexpr (detail::IsList<T>::value) {
        Value list = Value::list();
        for (auto&& item : field) {
            auto copy = item;
            list.push(toValue(copy));
        }
        return list;
    } else if constexpr (detail::RefToRecord<T>) {
        return field.get() ? fieldsOf(*field) : Value(nullptr);
    } else if constexpr (HasFields<T>) {
        return fieldsOf(field);
    } else {
        return Value(field);
    }
}

template<class T>
void Fields::fromValue(const Value& value, T& field) {
    if constexpr (std::same_as<T, Value>) {
        field = value;
    } else if constexpr (std::same_as<T, bool>) {
        // Flags come as 1, "1" and true; the text "0" means off here, whatever truthy() says of it.
        field = truthy(value) && !looselyEqual(value, 0);
    } else if constexpr (std::integral<T>) {
        field = static_cast<T>(whole(value));
    } else if constexpr (std::floating_point<T>) {
        field = static_cast<T>(number(value));
    } else if constexpr (std::same_as<T, std::string>) {
        field = text(value);
    } else if constexpr (detail::IsOptional<T>::value) {
        field.reset();
        if (present(value)) fromValue(value, field.emplace());
    } else if constexpr (detail::IsList<T>::value) {
        field.clear();
        for (auto& item : value.items()) {
            typename T::value_type element{};
            fromValue(item, element);
            field.push_back(std::move(element));
        }
    } else if constexpr (detail::RefToRecord<T>) {
        if (field.get()) fillFields(*field, value);
    } else {
        static_assert(HasFields<T>, "a field of a kind that cannot be read");
        fillFields(field, value);
    }
}

} // namespace zumo
