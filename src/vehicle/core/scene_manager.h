#pragma once

#include "vehicle/core/settings.h"
#include "vehicle/core/singleton.h"
#include "vehicle/core/terrain.h"

class Camera;
class Torvex_Camera;
class Torvex_CarController;
class Torvex_UIManager;

// A terrain as tyres ask for it.
struct Terrains {
    Ref<Terrain> terrain;
    Ref<TerrainData> mTerrainData;
    Ref<PhysicsMaterial> terrainCollider;  // its surface, or none
    int alphamapWidth = 0, alphamapHeight = 0;
    int mNumTextures = 0;
    List<float> mSplatmapData;  // by z, then x, then texture

    float Weight(int x, int z, int texture) const {
        return mSplatmapData[static_cast<size_t>((z * alphamapWidth + x) * mNumTextures + texture)];
    }
};

// Knows the cars of the scene, and which of them is the player's.
class Torvex_SceneManager : public Torvex_Singleton<Torvex_SceneManager> {
public:
    Ref<Torvex_CarController> activePlayerVehicle;
    Ref<Torvex_Camera> activePlayerCamera;              // the simulation's own
    Ref<Torvex_UIManager> activePlayerCanvas;           // the dashboard
    Ref<Camera> activeMainCamera;                       // as it was last seen
    Ref<Torvex_CarController> lastActivePlayerVehicle;  // in the frame before
    bool registerLastVehicleAsPlayer = true;            // a new car becomes the player's, unless it refuses to
    bool disableUIWhenNoPlayerVehicle = false;
    static inline bool multithreadingSupported = false;
    List<Ref<Torvex_CarController>> allVehicles;  // those that are switched on

    List<Ref<Terrain>> allTerrains;
    List<Terrains> terrains;
    bool terrainsInitialized = false;

    void RegisterPlayer(const Ref<Torvex_CarController>& car);
    void RegisterPlayer(const Ref<Torvex_CarController>& car, bool isControllable);
    void RegisterPlayer(const Ref<Torvex_CarController>& car, bool isControllable, bool engineState);
    void DeRegisterPlayer();

    // One handling preset for all cars, by its place in the settings; or none.
    void SetBehavior(int behaviorIndex);
    void ClearBehavior();

    void SetMobileController(Torvex_Settings::MobileController mode);
    void ChangeCamera();

    // Puts a car somewhere else, at rest, and its trailer with it.
    void Transport(Vector3 position, Quaternion rotation);  // the player's
    void Transport(const Ref<Torvex_CarController>& car, Vector3 position, Quaternion rotation);
    // The same without the trailer; it may keep its speed.
    void Transport(const Ref<Torvex_CarController>& car, Vector3 position, Quaternion rotation, bool resetVelocity);

    void CheckCanvas() {}

    void Awake();
    void Start();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    void Torvex_Events_OnTorvexSpawned(const Ref<Torvex_CarController>& car);
    void Torvex_Events_OnTorvexAISpawned(const Ref<Torvex_CarController>& car);
    void Torvex_Events_OnTorvexPlayerDestroyed(const Ref<Torvex_CarController>& car);
    void Torvex_Events_OnTorvexAIDestroyed(const Ref<Torvex_CarController>& car);
    void Torvex_Events_OnTorvexCameraSpawned(const Ref<Torvex_Camera>& camera);
    void Torvex_Events_OnTorvexUISpawned(const Ref<Torvex_UIManager>& canvas);
    void Torvex_Events_OnTorvexUIDestroyed(const Ref<Torvex_UIManager>& canvas);

    Routine ScanTerrains();
    Routine ProbeWorkers();
    Routine CheckCamera();

    bool asyncReceived = false;  // a job on another core has come back
};
