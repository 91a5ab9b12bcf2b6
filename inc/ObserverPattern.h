// Faces and the windows that show them: a subject notifies its observers of a change.
#pragma once
#include "inc/SafeList.h"

namespace ObserverPattern {

template <class S>
class CObserver {
public:
    using Subject = S;
    virtual void Update(S* subject) = 0;
    void SetSubject(S* subject) { subject_ = subject; }
    S* GetSubject() const { return subject_; }

private:
    S* subject_ = nullptr;
};

// The base of a face whose observers are of type O.
template <class O>
class CSubject {
public:
    // An observer may be attached more than once; it is then notified as often.
    void Attach(O* observer) {
        if (observer) observer->SetSubject(face());
        observers_.Add(observer);
    }
    void Detach(O* observer) { observers_.Remove(observer); }
    void Notify(O* skipped = nullptr) {
        observers_.ForEach([&](O& observer) {
            if (&observer != skipped) observer.Update(face());
        });
    }

protected:
    const SafeList<O>& Observers() const { return observers_; }

private:
    auto* face() { return static_cast<typename O::Subject*>(this); }

    SafeList<O> observers_;
};

}  // namespace ObserverPattern
