/*
 * Makes the names known as incomplete types, which is enough for pointers, references and the
 * parameters of declared functions. Code that creates an object, uses its members or derives from
 * its class needs the full definition. Without it, the compiler does not even know that a
 * Component is an Object, so a pointer to one does not convert to the other.
 */
#pragma once

// Declares the engine's classes, so that headers can hold references without including them.
namespace engine {

class Object;
class Asset;
class Component;
class SceneObject;
class Scene;
struct Type;

class Body;
class Collider;
class CircleCollider;
class BoxCollider;
class PolygonCollider;
class CompositeCollider;
class PathGrid;
class PathAgent;

class Picture;
class Material;
class Renderer;
class Figure;
class FigurePart;
class Sprite;
class Lightning;
class Line;
class Trail;
class Flame;
class Slash;
class Ring;
class Beam;
class Dust;
class Particles;
class Tilemap;
class Tile;
class Land;
class CameraView;
class CameraEffects;
class Light;
class ShadowCaster;
class RenderTexture;

class Animator;
class AnimatorGraph;
class StateBehaviour;
class Clip;
class ClipPlayer;

class Sound;
class SoundSource;
class Listener;

class RectTransform;
class Canvas;
class CanvasGroup;
class Mask;
class Graphic;
class Image;
class Label;
class Control;
class Button;
class Toggle;
class Slider;
class ScrollBar;
class ScrollView;
class Dropdown;
class TextInput;
class LayoutGroup;
class LayoutElement;
class FitContent;
class PointerFilter;
class Font;

class TextAsset;

}  // namespace engine
