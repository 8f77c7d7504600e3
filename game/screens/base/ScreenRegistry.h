#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/shell/Screens.h"

#include <span>
#include <type_traits>
#include <vector>

namespace game {

/// All screens by name, and the ways in which the simulation and the scripts open them. Each folder of
/// screens fills it in its Register.cpp.
class ScreenRegistry {
  public:
    using Factory = Ref<SubFormEx> (*)();
    struct Entry {
        Text folder, name;  // "achieve", "ItemList"
        Factory bare;       // the layout without its logic
        Factory logic;      // null when that needs arguments
    };

    static ScreenRegistry& GetInstance();

    /// A logic class without arguments can be opened by scripts under that name.
    template <class Layout, class Logic>
    void Add(const Text& name) {
        Entry entry{folder_, name, &Create<Layout>, nullptr};
        if constexpr (std::is_default_constructible_v<Logic>) entry.logic = &Create<Logic>;
        Add(entry);
    }
    /// For scripts, when the logic needs arguments or has another name in the table of screens.
    static void ByName(const Text& name, std::function<Ref<TfFormBase>()> make) {
        screens::byName[name] = std::move(make);
    }
    /// For the simulation: `Opens<screens::X>([](auto& a) { return Make<SubFormXSub>(a.id); })`
    template <class Arguments>
    static void Opens(std::function<Ref<TfFormBase>(const Arguments&)> make) {
        screens::factory<Arguments> = std::move(make);
    }

    void BeginFolder(const Text& folder) { folder_ = folder; }
    std::span<const Entry> Entries() const { return entries_; }
    /// Null when there is none.
    const Entry* Find(const Text& name) const;

    /// The layouts that developers can page through, by their numbers.
    static std::span<const Text> FormEditorNames();
    /// Without its logic; null for a number that has none.
    Ref<SubFormEx> MakeFormEditor(int formEditorId) const;

  private:
    template <class Screen>
    static Ref<SubFormEx> Create() {
        return Make<Screen>();
    }
    void Add(const Entry& entry);

    Text folder_;
    std::vector<Entry> entries_;
};

}  // namespace game
