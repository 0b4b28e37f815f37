#pragma once
#include "game/minigames/RevealedLine.hpp"

// A figure of lines between nodes, which have names of one letter. A line goes through its nodes in turn: "AEFGB".
class SplineShape : public Component {
 public:
  // What lies between two neighbours on a line. It is drawn once.
  struct Path {
    std::string A, B;
    List<Vector2> way;  // from A to B

    std::string Id() const { return A + "-" + B; }
    bool Touches(const std::string& node) const { return node == A || node == B; }
    bool Match(const std::string& a, const std::string& b) const { return a != b && Touches(a) && Touches(b); }
    const std::string& GetEndPoint(const std::string& source) const { return source == A ? B : A; }
  };

  const List<Path>& Paths() const { return _paths; }
  Vector2 PlaceOf(const std::string& node) const { return nodes.Get(node, {}); }
  const std::string& FindClosestNode(Vector2 point) const;
  void GenerateConnections();

 private:
  void ExtractConnections(const std::string& spline);

  OrderedMap<std::string, Vector2> nodes;
  List<std::string> splines;
  List<Path> _paths;

  COMPONENT(SplineShape, Component)
};

// Shows how much of a path has been drawn, from either end.
class PathDrawer : public Shared {
 public:
  // One line for each layer of the trail.
  PathDrawer(SplineShape::Path path, const List<Ref<RevealedLine>>& layers);

  const SplineShape::Path Path;

  void SetDirectionUsingStartNode(const std::string& node) { isFromA = node == Path.A; }
  void Draw(Vector2 point) { DrawPercent(ProjectPercent(point)); }
  void DrawPercent(float share);
  void Clear() { DrawPercent(0); }
  void Fill() { DrawPercent(1); }
  float DrawnPercent() const { return drawn; }
  Vector2 Project(Vector2 point) const { return lines[0]->PlaceAt(lines[0]->ShareNearestTo(point)); }
  float ProjectPercent(Vector2 point) const;
  float Length() const { return lines[0]->Length(); }
  void SetColor(int layer, Color color) { lines[layer]->color = color; }

 private:
  List<Ref<RevealedLine>> lines;
  bool isFromA = false;
  float drawn = 0;
};
