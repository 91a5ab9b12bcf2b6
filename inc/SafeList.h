// The objects that are told or asked of something, in their order: reactors, observers, intelligent commands, temporary
// objects that are drawn. The list may change while it is walked, by the very objects that are being told: who has left
// is skipped, who joins waits for the next walk. When the list itself ends meanwhile, nobody else is told.
#pragma once
#include <algorithm>
#include <cstddef>
#include <map>
#include <memory>
#include <ranges>
#include <type_traits>

// Owns nothing. An object may stand in it more than once.
template <class T>
class SafeList {
    using Entries = std::map<std::ptrdiff_t, T*>;  // by number of entry, which is never used again

public:
    SafeList() = default;
    SafeList(const SafeList&) = delete;
    SafeList& operator=(const SafeList&) = delete;
    ~SafeList() { objects_->clear(); }

    bool Holds(const T* object) const { return std::ranges::find(objects(), object) != objects().end(); }
    // At the end, or before all others. Null is refused.
    void Add(T* object) {
        if (object) objects_->emplace(++last_, object);
    }
    void AddFirst(T* object) {
        if (object) objects_->emplace(--first_, object);
    }
    // The first entry of the object, if there is one.
    void Remove(const T* object) {
        const auto first = std::ranges::find(*objects_, object, [](const auto& entry) { return entry.second; });
        if (first != objects_->end()) objects_->erase(first);
    }
    // Removes all that the test holds for, and returns them by number, in their order. Needs no memory.
    template <class Test>
    Entries Take(Test test) {
        Entries taken;
        for (auto next = objects_->begin(); next != objects_->end();) {
            const auto entry = next++;
            if (test(*entry->second)) taken.insert(taken.end(), objects_->extract(entry));
        }
        return taken;
    }

    // Asks in order until an answer is not 0, and returns the last answer; 0 when there is nobody.
    template <class Ask>
    std::invoke_result_t<Ask&, T&> FirstAnswer(Ask ask) const {
        std::invoke_result_t<Ask&, T&> answer{};
        const std::shared_ptr<const Entries> objects = objects_;
        const std::ptrdiff_t end = last_;
        for (std::ptrdiff_t done = first_ - 1; !answer;) {
            const auto next = objects->upper_bound(done);
            if (next == objects->end() || next->first > end) break;
            done = next->first;
            answer = ask(*next->second);
        }
        return answer;
    }
    template <class Visit>
    void ForEach(Visit visit) const {
        FirstAnswer([&](T& object) { return visit(object), false; });
    }

    auto begin() const { return objects().begin(); }
    auto end() const { return objects().end(); }

private:
    auto objects() const { return std::views::values(*objects_); }

    std::shared_ptr<Entries> objects_ = std::make_shared<Entries>();
    std::ptrdiff_t first_ = 0, last_ = 0;
};
