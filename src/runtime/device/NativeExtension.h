#pragma once

#include "runtime/core/Event.h"
#include "runtime/core/Value.h"

#include <stdexcept>

namespace zumo {

class NativeExtension;

/// What lies below the extensions: the phone, or the stand-in for one. There is one while the program runs.
class NativeDevice : public Object {
public:
    NativeDevice();
    ~NativeDevice() override;
    static NativeDevice& current();

    virtual bool has(std::string_view extension) const = 0;
    /// Does at once what is asked, and answers with one value or a missing one. What comes later is a status of the
    /// extension that asked.
    virtual Value call(NativeExtension& caller, std::string_view function, const std::vector<Value>& arguments) = 0;

    /// The one instance of an extension that the whole program shares, made at its first use.
    template<class T>
    Ref<T> shared() {
        for (auto& extension : _shared)
            if (auto found = cast<T>(extension)) return found;
        auto made = make<T>();
        _shared.emplace_back(made);
        return made;
    }

private:
    friend class NativeExtension;
    std::vector<Ref<Object>> _shared;
    NativeDevice* _previous;
};

/// A word from the native side. Its type is the status code.
class NativeStatusEvent final : public Event {
public:
    NativeStatusEvent(EventType type, std::string level) : Event(type), level(std::move(level)) {}
    std::string level; ///< a text whose meaning depends on the code
};

/// The native side could not do what it was asked.
class NativeError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The game's end of something that the device does for it. Functions are called by name and run at once; status events
/// come later, on the loop's thread, to the extension whose call brought them about.
class NativeExtension : public EventDispatcher {
public:
    /// On a device without this extension every call throws.
    explicit NativeExtension(std::string id) : _id(std::move(id)) {}

    const std::string& id() const { return _id; }
    /// Throws a NativeError when there is no such extension, or none any more.
    Value call(std::string_view function, const std::vector<Value>& arguments = {});
    /// The same for a function that must answer with a text.
    std::string text(std::string_view function, const std::vector<Value>& arguments = {});

    /// Lets go of the native side: nothing more can be called, no status comes.
    void dispose();

    /// For the device: tells the extension something in one of the next turns.
    void raise(std::string code, std::string level);

protected:
    /// Passes on what listeners may want to hear.
    virtual void onStatus(const std::string& code, const std::string& level);

private:
    std::string _id;
    bool _disposed = false;
};

} // namespace zumo
