using System.Numerics;

namespace Duzu;

/// <summary>Copies of templates, kept by the template's name. An object is free while it is hidden.</summary>
public sealed class ObjectPool : Component
{
    private static ObjectPool? instance_;
    private readonly Dictionary<string, List<SceneObject>> poolDictionary = [];

    public static ObjectPool Instance
    {
        get
        {
            if (!instance_.Exists())
            {
                instance_ = new SceneObject(nameof(ObjectPool)).AddComponent<ObjectPool>();
                instance_.Object.SurviveSceneChanges();
            }
            return instance_;
        }
    }

    /// <summary>Makes copies ahead, once for each name.</summary>
    public void PrePool(SceneObject template, int size)
    {
        if (poolDictionary.ContainsKey(template.Name)) return;
        var pool = poolDictionary[template.Name] = [];
        for (var i = 0; i < size; i++)
        {
            var copy = template.Copy(Object);
            ReturnToPool(copy);
            pool.Add(copy);
        }
    }

    /// <summary>A free copy, shown at a place of the canvas.</summary>
    public SceneObject SpawnFromPool(SceneObject template, Vector2 position, float rotation = 0)
    {
        PrePool(template, 1);
        var pool = poolDictionary[template.Name];
        // What lay in a scene that has been unloaded went with it.
        pool.RemoveAll(o => o.IsDestroyed);
        var spawned = pool.Find(o => !o.IsActive);
        if (spawned == null) pool.Add(spawned = template.Copy());
        else spawned.SetActive(true);
        spawned.Frame.Position = position;
        spawned.Frame.Rotation = rotation;
        return spawned;
    }

    public void ReturnToPool(SceneObject spawned)
    {
        spawned.SetActive(false);
        spawned.SetParent(Object);
        spawned.Frame.AnchoredPosition = default;
        spawned.Frame.Rotation = 0;
        spawned.Frame.Scale = Vector2.One;
    }

    public void ClearPools() => ClearPoolsByKey(poolDictionary.Keys.ToHashSet());

    public void ClearPoolsByKey(ISet<string> names)
    {
        foreach (var name in names)
            if (poolDictionary.Remove(name, out var pool))
                foreach (var spawned in pool.Where(o => o.Exists())) spawned.Destroy();
    }
}
