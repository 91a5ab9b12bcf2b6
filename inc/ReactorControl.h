// A list of reactors: objects of the host that derive from a reactor interface and are told of its events. Documents
// and the library's two event managers are such lists.
#pragma once
#include <iterator>

#include "inc/SafeList.h"

// Owns no reactor: whoever registers one removes it before its end. Null and what is registered already are refused.
template <class T>
class CReactorControl {
public:
    CReactorControl() = default;
    CReactorControl(const CReactorControl&) = delete;
    CReactorControl& operator=(const CReactorControl&) = delete;
    virtual ~CReactorControl() = default;

    void RegisterReactor(T* reactor) {
        if (!reactors_.Holds(reactor)) reactors_.Add(reactor);
    }
    void RemoveReactor(T* reactor) { reactors_.Remove(reactor); }

    // In the order of registration, and backwards.
    auto Begin() const { return reactors_.begin(); }
    auto End() const { return reactors_.end(); }
    auto RBegin() const { return std::make_reverse_iterator(End()); }
    auto REnd() const { return std::make_reverse_iterator(Begin()); }

protected:
    // An exception of a reactor ends the broadcast.
    template <class... Parameters, class... Arguments>
    void Broadcast(void (T::*event)(Parameters...), Arguments&&... arguments) const {
        reactors_.ForEach([&](T& reactor) { (reactor.*event)(arguments...); });
    }
    template <class Ask>
    auto FirstAnswer(Ask ask) const {
        return reactors_.FirstAnswer(ask);
    }

private:
    SafeList<T> reactors_;
};
