namespace Duzu;

public interface IJsonConfigDeserializable
{
    void Deserialize(JSONNode node);
}

/// <summary>A document of the form {"version": ..., "data": ...}.</summary>
public sealed class VersionControlledConfig<T> where T : class, IJsonConfigDeserializable, new()
{
    public string version = "";
    public T? data;

    /// <summary>Reads the document; what it doesn't have stays as it is.</summary>
    public void Deserialize(JSONNode payload)
    {
        if (payload.Has("version")) version = payload["version"].Text;
        if (!payload["data"].Exists) return;
        data = new();
        data.Deserialize(payload["data"]);
    }
}
