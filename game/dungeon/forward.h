#pragma once
class CameraController;
class CameraFollowClass;
class Container;
class IUO;
class ScreenShake;
class ZoomScale;
struct CameraCustomSettings;
