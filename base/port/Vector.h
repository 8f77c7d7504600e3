#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace port {

template <class>
inline constexpr bool kIsRef = false;
template <class T>
inline constexpr bool kIsRef<Ref<T>> = true;

template <class T>
concept NoNumber = !std::is_convertible_v<T, int>;

/// What the next step of a walk does when the list has changed meanwhile: throw InvalidOperationException, or
/// go on by index.
enum class ChangedWalk { Throws, GoesOn };

/// A list that checks each index.
template <class T, ChangedWalk Changed = ChangedWalk::Throws>
class Vector {
    static_assert(!std::is_same_v<T, bool>, "take std::uint8_t: bits have no address");

  public:
    Vector() = default;
    explicit Vector(int initialCapacity) { EnsureCapacity(initialCapacity); }
    Vector(std::initializer_list<T> elements) : list_(elements) {}

    void AddElement(T element) {
        ++changes_;
        list_.push_back(std::move(element));
    }
    void Add(T element) { AddElement(std::move(element)); }
    void Add(int index, T element) { InsertElementAt(std::move(element), index); }
    /// Before the element at the index; Size() appends.
    void InsertElementAt(T element, int index) {
        if (index != Size()) Check(index);
        ++changes_;
        list_.insert(list_.begin() + index, std::move(element));
    }

    const T& ElementAt(int index) const { return list_[Check(index)]; }
    T& ElementAt(int index) { return list_[Check(index)]; }
    const T& operator[](int index) const { return ElementAt(index); }
    T& operator[](int index) { return ElementAt(index); }
    const T& Get(int index) const { return ElementAt(index); }
    /// These two give a null or zero for an empty list.
    T FirstElement() const { return IsEmpty() ? T{} : list_.front(); }
    T LastElement() const { return IsEmpty() ? T{} : list_.back(); }
    void SetElementAt(T element, int index) { list_[Check(index)] = std::move(element); }
    void Set(T element, int index) { SetElementAt(std::move(element), index); }

    template <class U>
    int IndexOf(const U& element, int from = 0) const {
        if (from != Size()) Check(from);
        const auto found = std::find(list_.begin() + from, list_.end(), element);
        return found == list_.end() ? -1 : static_cast<int>(found - list_.begin());
    }
    template <class U>
    int LastIndexOf(const U& element) const {
        const auto found = std::find(list_.rbegin(), list_.rend(), element);
        return static_cast<int>(list_.rend() - found) - 1;
    }
    /// Backwards from an index.
    template <class U>
    int LastIndexOf(const U& element, int from) const {
        if (IsEmpty()) return -1;
        const auto found = std::find(list_.rend() - Check(from) - 1, list_.rend(), element);
        return static_cast<int>(list_.rend() - found) - 1;
    }
    template <class U>
    bool Contains(const U& element) const {
        return IndexOf(element) >= 0;
    }

    /// The first equal one; false when there is none.
    template <class U>
    bool RemoveElement(const U& element) {
        const int index = IndexOf(element);
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    void RemoveElementAt(int index) {
        // The element goes last, when the list is whole again: its destructor may look at the list.
        [[maybe_unused]] const T removed = std::move(list_[Check(index)]);
        ++changes_;
        list_.erase(list_.begin() + index);
    }
    /// An element or an index. A list of numbers has neither: nobody could tell which is meant.
    bool Remove(const NoNumber auto& element) { return RemoveElement(element); }
    template <std::same_as<int> Index, NoNumber Stored = T>
    void Remove(Index index) {
        RemoveElementAt(index);
    }
    // By identity, which is how objects are compared anyway.
    template <class U>
    int IndexOfFast(const U& element, int from = 0) const {
        return IndexOf(element, from);
    }
    int LastIndexOfFast(const auto&... search) const { return LastIndexOf(search...); }
    bool ContainsFast(const auto& element) const { return Contains(element); }
    bool RemoveElementFast(const auto& element) { return RemoveElement(element); }

    /// The memory stays for the next elements.
    void RemoveAllElements() { SetSize(0); }
    void RemoveAllElementsKeep() { SetSize(0); }
    void RemoveAll() { SetSize(0); }
    void Clear() { SetSize(0); }
    void SetSize(int size) {
        if (size < 0) throw ArgumentOutOfRangeException(Concat(u"size ", size));
        [[maybe_unused]] std::vector<T> removed;  // they go last, too
        if constexpr (!std::is_trivially_destructible_v<T>) {
            if (size < Size())
                removed.assign(std::move_iterator(list_.begin() + size), std::move_iterator(list_.end()));
        }
        ++changes_;
        list_.resize(static_cast<std::size_t>(size));
    }

    int Size() const noexcept { return static_cast<int>(list_.size()); }
    std::size_t size() const noexcept { return list_.size(); }  // for ArrayUtil
    bool IsEmpty() const noexcept { return list_.empty(); }
    int Capacity() const noexcept { return static_cast<int>(list_.capacity()); }
    void EnsureCapacity(int capacity) { list_.reserve(static_cast<std::size_t>(std::max(capacity, 0))); }
    void TrimToSize() { list_.shrink_to_fit(); }
    /// As many as fit.
    void CopyInto(std::span<T> target) const {
        std::copy_n(list_.begin(), std::min(list_.size(), target.size()), target.begin());
    }
    std::vector<T> ToArray() const { return list_; }

    /// The elements themselves, for algorithms and for loops that change nothing.
    const std::vector<T>& List() const noexcept { return list_; }
    std::vector<T>& List() noexcept { return list_; }

    template <class Owner, class Element>
    class Walk {
      public:
        explicit Walk(Owner* owner) noexcept : owner_(owner), changes_(owner->changes_) {}
        Element operator*() const { return owner_->ElementAt(index_); }
        void operator++() {
            if (Changed == ChangedWalk::Throws && changes_ != owner_->changes_)
                throw InvalidOperationException(u"the list changed while somebody walked over it");
            ++index_;
        }
        bool operator==(std::default_sentinel_t) const noexcept { return index_ >= owner_->Size(); }

      private:
        Owner* owner_;
        int index_ = 0;
        unsigned changes_;
    };
    // A step over objects holds its object, which may be removed meanwhile.
    using Element = std::conditional_t<kIsRef<T>, const T, T&>;
    using ConstElement = std::conditional_t<kIsRef<T>, const T, const T&>;
    auto begin() noexcept { return Walk<Vector, Element>(this); }
    auto begin() const noexcept { return Walk<const Vector, ConstElement>(this); }
    std::default_sentinel_t end() const noexcept { return {}; }

  private:
    std::size_t Check(int index) const {
        if (index < 0 || index >= Size()) [[unlikely]]
            throw ArgumentOutOfRangeException(Concat(u"index ", index, u" of ", Size()));
        return static_cast<std::size_t>(index);
    }

    std::vector<T> list_;
    unsigned changes_ = 0;
};

template <class T>
using FastVector = Vector<T, ChangedWalk::GoesOn>;

/// An empty one has no first and no last element: asking for them throws.
/// Nothing in this game uses it.
template <class T>
class VList : public Vector<T> {
  public:
    using Vector<T>::Vector;

    const T& FirstElement() const { return this->ElementAt(0); }
    const T& LastElement() const { return this->ElementAt(this->Size() - 1); }
};

}  // namespace port

EVERYWHERE(using port::Vector);
EVERYWHERE(using port::FastVector);
EVERYWHERE(using port::VList);
