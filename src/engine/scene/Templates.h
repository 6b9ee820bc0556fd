#pragma once

#include "engine/base/Single.h"
#include "engine/data/Record.h"
#include "engine/scene/Node.h"

#include <array>

namespace vistrel {

// What templates need to know of a kind of component.
struct ComponentType {
    const std::type_info* info;
    std::unique_ptr<Component> (*make)();
    void (*read)(Component& component, detail::FieldReader& fields);
    void (*copy)(const Component& from, Component& to);
};

// Trees of nodes, written as JSON (see content/templates/README.md). Each is parsed once into a sleeping original, of
// which instances are copies. A mistake is logged with file and node, and the rest of the template is still made.
class Templates : public Single<Templates> {
public:
    Templates();

    // Lets templates name T. Its settable fields are those of its Describe, as for a record; it may have none.
    // A name that another type has is an error: in a namespace, register "maps::BoomAnim" as "Maps.BoomAnim".
    template <class T> void Register(std::string name);

    // By resource path, such as "UIPrefab/UIPauseWindow"; null when there is none. Instantiate it with Clone.
    const Node* Find(std::string_view path);
    // Throws when there is no such template, or one that its own component cannot use.
    Node& Instantiate(std::string_view path, Node& parent);
    // For an instance in which a component failed to wake: true when the last reload has spoilt the template. The one
    // from before then stands in for it, so make another instance.
    bool TakeBack(std::string_view path, const Node& instance);
    // For a template that is no resource: from a bundle, or in a test.
    std::unique_ptr<Node> Parse(std::string_view text, std::string_view source);

    // Null when its type is not registered.
    std::unique_ptr<Component> Copy(const Component& component) const;

private:
    class Builder;

    // The addresses of one component's fields, in the order of its description, on their way into another.
    struct FieldList {
        std::array<const void*, 48> fields;
        size_t count = 0;
    };

    void AddType(std::string name, const ComponentType& type);
    template <class T> static void ReadFields(Component& component, detail::FieldReader& fields);
    template <class T> static void CopyFields(const Component& from, Component& to);

    std::map<std::string, ComponentType, std::less<>> types;
    std::map<std::string, std::unique_ptr<Node>, std::less<>> originals;
    std::map<std::string, std::unique_ptr<Node>, std::less<>> formerOriginals; // from before a reload
    Object listening;
};
extern template class Single<Templates>;

template <class T> constexpr bool isDescribed = requires(detail::FieldReader& f, T& value) { Describe(f, value); };

template <class T> void Templates::Register(std::string name) {
    AddType(std::move(name), {&typeid(T), &Node::Make<T>, &ReadFields<T>, &CopyFields<T>});
}

template <class T>
void Templates::ReadFields([[maybe_unused]] Component& component, [[maybe_unused]] detail::FieldReader& fields) {
    if constexpr (isDescribed<T>)
        Describe(fields, static_cast<T&>(component));
}

template <class T> void Templates::CopyFields([[maybe_unused]] const Component& from, [[maybe_unused]] Component& to) {
    if constexpr (isDescribed<T>) {
        FieldList list;
        auto note = [&](const char*, const auto& field) { list.fields.at(list.count++) = &field; };
        Describe(note, const_cast<T&>(static_cast<const T&>(from)));
        list.count = 0;
        auto assign = [&]<class F>(const char*, F& field) {
            field = *static_cast<const F*>(list.fields[list.count++]);
        };
        Describe(assign, static_cast<T&>(to));
    }
}

} // namespace vistrel
