/*
 * Finds the cheapest way from one cell to the nearest of several goals, as a slow but plain model
 * for the route map. GetRoute marks the cells of the goals' and the start's buildings, then takes
 * the cell with the lowest estimate from a sorted list and tries its neighbours. GetStep gives the
 * price of one step from the route costs and the corrections of the map, and Put keeps the list in
 * order. The order among equal estimates decides which of several equally cheap routes comes out,
 * so it is part of the rules.
 */
#pragma once

#include "framework/route/RouteMap.h"

#include <list>

namespace tarvex::framework {

/// The rules by which routes are found, written down one after the other and without any care for speed:
/// a sorted list, and every estimate anew. The route map has to find the same routes.
class PlainSearch {
  public:
    PlainSearch(const TfMap& map, RouteGroup routeGroup)
        : map_(map), routeGroup_(routeGroup), nodes_(map.Width(), map.Height()) {}

    // Returns the cells from the start to the goal, both included; if the start is a goal, that is
    // the start alone, and if no goal can be reached, nothing. It needs at least one goal, since
    // the estimate is the distance to the nearest.
    std::vector<Location> GetRoute(int xi, int yi, const std::vector<Location>& goals, int priorityDir) {
        nodes_.Fill({});
        ForCells(map_.WholeMap(), [&](int x, int y) { nodes_[y][x].at = {x, y}; });
        for (const Location& goal : goals)
            At(goal).goal = true;
        for (const Location& goal : goals) {
            const TfBuilding* building = Chip(goal)->GetBuilding();
            if (!building) continue;
            for (const TfMapChip* chip : building->Mapchips) {
                Node& node = At(chip->GetLocation());
                node.goalGroup = !node.goal;
                node.priority = Structure(chip)->InPriority;
            }
        }
        if (const TfBuilding* building = Chip({xi, yi})->GetBuilding()) {
            for (const TfMapChip* chip : building->Mapchips)
                At(chip->GetLocation()).startGroup = true;
        }

        std::list<Node*> open{&nodes_[yi][xi]};
        open.front()->cost = open.front()->hcost = 0;
        const Node* best = nullptr;
        while (!open.empty()) {
            Node& node = *open.front();
            open.pop_front();
            node.queued = false;
            if (node.goal && (!best || node.cost < best->cost)) best = &node;
            // A goal that was just taken as the best stops here too, so no route leads on through
            // it. Cells whose estimate isn't lower can't improve on it.
            if (best && node.hcost >= best->hcost) continue;
            for (int dir = 0; dir < Dir::END; ++dir) {
                const Location at = node.at + Location(Dir::CELL_OFFSET[dir][0], Dir::CELL_OFFSET[dir][1]);
                if (!map_.CheckDataRange(at)) continue;
                Node& next = At(at);
                int step = GetStep(node, dir, next);
                if (step < 0) continue;
                // Steps come in tens, and a cell without priority and a change of direction add 1
                // each. A step of cost 1 is thus 10 straight on into a priority cell and 12 around
                // a corner into another. Before the first step, priorityDir stands in for the
                // direction walked so far.
                if (!next.priority) ++step;
                if (node.from)
                    step += next.at - node.at != node.at - node.from->at;
                else
                    step += priorityDir != -1 && dir != priorityDir;
                int rest = std::numeric_limits<int>::max();
                for (const Location& goal : goals)
                    rest = std::min(rest, std::abs(at.Xi - goal.Xi) + std::abs(at.Yi - goal.Yi));
                const int cost = node.cost + step, hcost = rest * 10 + cost;
                // The distance part depends only on the cell, so this compares the costs. An equal
                // cost replaces the earlier way: the last one found wins.
                if (hcost > next.hcost) continue;
                next.from = &node;
                next.cost = cost;
                next.hcost = hcost;
                Put(open, next);
            }
        }

        std::vector<Location> route;
        for (; best; best = best->from)
            route.insert(route.begin(), best->at);
        return route;
    }

  private:
    struct Node {
        Location at;
        int cost = std::numeric_limits<int>::max(), hcost = std::numeric_limits<int>::max();
        const Node* from = nullptr;
        bool queued = false, goal = false, goalGroup = false, priority = false, startGroup = false;
    };

    static void Put(std::list<Node*>& open, Node& node) {
        // The estimate was changed before this call, so a queued node may stand too far back. It
        // moves before the first one that isn't lower; the search always ends, at the latest at
        // the node itself. With 20, 30, 30 in the list, a node that drops to 30 goes to the second
        // place.
        if (std::exchange(node.queued, true)) {
            const auto place = std::ranges::find_if(open, [&](Node* o) { return o->hcost >= node.hcost; });
            if (*place == &node) return;
            open.insert(place, &node);
            open.erase(std::find(place, open.end(), &node));
        } else {
            // A new node goes behind those with the same estimate: with 20, 30, 30 in the list, a
            // new 30 becomes the last.
            const auto behind =
                std::find_if(open.rbegin(), open.rend(), [&](Node* o) { return o->hcost <= node.hcost; });
            open.insert(behind.base(), &node);
        }
    }

    // The price is ten times the cost of leaving the cell in this direction. Below zero means that
    // there is no way.
    int GetStep(const Node& from, int dir, const Node& to) const {
        using enum RouteMap::CorrectPass;
        const auto global =
            map_.Route->GetCollectCost(RouteMap::CorrectLayer::Global, from.at.Xi, from.at.Yi, dir);
        const auto local =
            map_.Route->GetCollectCost(RouteMap::CorrectLayer::Local, from.at.Xi, from.at.Yi, dir);
        // A local correction goes before a global one, unless it says nothing: None for the pass,
        // 100 for the ratio.
        const auto pass = local.Pass == None ? global.Pass : local.Pass;
        int ratio = local.Ratio == 100 ? global.Ratio : local.Ratio;
        const TfMapChip *chip = Chip(from.at), *next = Chip(to.at);
        // Going straight from one building into another is five times as dear, unless one of them
        // may be passed through. With a ratio of 100 and a cost of 1 this gives 5, so 50 in the
        // end.
        if (chip->GetBuilding() && next->GetBuilding() && chip->GetBuilding() != next->GetBuilding() &&
            !Structure(chip)->Passing && !Structure(next)->Passing)
            ratio *= 5;

        const TfMapChip::RouteCost& route = chip->GetRouteCost(dir);
        int cost = route.Cost;
        if (pass == OK && !route.OK()) cost = ratio * route.PermitCost / 100;
        if (pass == None && route.OK()) cost = ratio * route.Cost / 100;
        if (pass == NG && route.OK()) cost = route.ProhibitCost;
        if (cost < 0) return -1;
        // A correction to OK lifts both bans. Otherwise only the buildings of the goals and of the
        // start may be entered without being passable, and the route group counts everywhere
        // except within the start's building. A negative ProhibitCost stays negative when
        // multiplied, so GetRoute leaves the step out.
        if (pass != OK) {
            if (!to.goal && !to.goalGroup && !to.startGroup && !Structure(next)->Passing)
                cost = route.ProhibitCost;
            if (!to.startGroup && !routeGroup_.Contains(route.Groups)) cost = route.ProhibitCost;
        }
        return cost * 10;
    }

    Node& At(const Location& at) { return nodes_[at.Yi][at.Xi]; }
    const TfMapChip* Chip(const Location& at) const { return map_.GetMapchip(at.Xi, at.Yi); }
    const ChipStructure* Structure(const TfMapChip* chip) const {
        return map_.Folder().Structure(chip->ModelId());
    }

    const TfMap& map_;
    RouteGroup routeGroup_;
    Grid<Node> nodes_;
};

}  // namespace tarvex::framework
