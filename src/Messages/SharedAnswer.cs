namespace Duzu;

/// <summary>
/// An answer in which many features have a part: a record with their own keys, which stand among those of the others.
/// In the back end features add theirs by <see cref="SharedAnswers.AddPart"/>.
/// </summary>
public abstract class SharedAnswer
{
    /// <summary>All of the answer, as it came; in the back end what features have added.</summary>
    [NonSerialized] public JSONNode Node = JSONNode.None;

    public virtual void Deserialize(JSONNode node) => Node = node;

    /// <summary>A feature's part. What the answer leaves out is as in a new record.</summary>
    public T Part<T>() where T : new() => Records.Read<T>(Node);
}

public static class SharedAnswers
{
    /// <summary>Adds a feature's part. Several may have their own in one record of the answer.</summary>
    public static void AddPart(this JSONNode answer, object part) => Lay(answer, Records.ToNode(part));

    private static void Lay(JSONNode below, JSONNode above)
    {
        foreach (var (key, value) in above.Entries)
            if (value.IsObject && below[key] is { IsObject: true } known)
            {
                if (known.IsFixed) below[key] = known = known.Copy();
                Lay(known, value);
            }
            else below[key] = value;
    }
}
