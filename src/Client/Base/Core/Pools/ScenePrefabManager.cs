using System.Numerics;

namespace Duzu;

public enum SpawnablePrefabType { NormalXp, BoosterXp }

/// <summary>A short animation that is used again when it's over.</summary>
public interface IPoolableObject
{
    void Reset();
    bool CanReuse();
    SceneObject GetSceneObject { get; }
}

/// <summary>Short animations of one scene, made from its templates. They go when the scene goes.</summary>
public abstract class ScenePrefabManager : Component
{
    private readonly Dictionary<SpawnablePrefabType, List<IPoolableObject>> mSpawnPool = [];

    protected abstract SceneObject? GetPrefabByType(SpawnablePrefabType type);

    /// <summary>Returns a free animation, or a new one, which begins at the given place.</summary>
    public T GetFromPool<T>(SpawnablePrefabType type, Vector2 position, float rotation = 0, SceneObject? parent = null) where T : class
    {
        var spawned = mSpawnPool.GetValueOrDefault(type)?.Find(o => o.GetSceneObject.Exists() && o.CanReuse());
        if (spawned == null)
        {
            var template = GetPrefabByType(type) ?? throw new InvalidOperationException($"{GetType().Name} has no template for {type}");
            var copy = template.Copy(parent ?? Object);
            copy.SetActive(true);
            spawned = copy.GetComponent<IPoolableObject>() ?? throw new InvalidOperationException($"'{template.Name}' can't be pooled");
            SaveInPool(type, spawned);
        }
        spawned.Reset();
        spawned.GetSceneObject.Frame.Position = position;
        spawned.GetSceneObject.Frame.Rotation = rotation;
        return (T)spawned;
    }

    public void SaveInPool(SpawnablePrefabType type, IPoolableObject spawned)
    {
        if (!mSpawnPool.TryGetValue(type, out var pool)) mSpawnPool[type] = pool = [];
        if (!pool.Contains(spawned)) pool.Add(spawned);
    }

    /// <summary>Makes this the scene's only manager; when there is one already, this component goes and that one stays.</summary>
    protected T Claim<T>(T? instance) where T : ScenePrefabManager
    {
        if (!instance.Exists() || instance == this) return (T)this;
        Destroy();
        TWLogger.Log("An instance of this ScenePrefabManager already exists.");
        return instance;
    }
}

public sealed class GameScenePrefabManager : ScenePrefabManager
{
    [Bound] private SceneObject NormalXpAnimPrefab = null!;
    [Bound] private SceneObject BoosterXpAnimPrefab = null!;

    public static GameScenePrefabManager? Instance { get; private set; }
    protected override void OnCreated() => Instance = Claim(Instance);

    protected override SceneObject? GetPrefabByType(SpawnablePrefabType type) => type switch
    {
        SpawnablePrefabType.NormalXp => NormalXpAnimPrefab,
        SpawnablePrefabType.BoosterXp => BoosterXpAnimPrefab,
        _ => null,
    };
}
