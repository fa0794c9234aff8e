using Duzu;

namespace Vantor;

public sealed partial class VantorController
{
    private readonly Dictionary<string, Action<JSONNode>> actionReaders_ = [];

    /// <summary>A feature takes the data that come under its name or address within answers of other kinds.</summary>
    public void RegisterActions(string feature, Action<JSONNode> read) => actionReaders_[feature] = read;

    /// <param name="node">Data by feature.</param>
    public void OnActionResult(JSONNode node)
    {
        foreach (var (feature, data) in node.Entries)
            if (actionReaders_.TryGetValue(feature, out var read)) Engine.Log.Guard(() => read(data));
    }
}
