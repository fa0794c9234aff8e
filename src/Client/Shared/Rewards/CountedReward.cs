namespace Duzu;

/// <summary>Something that is only counted, such as keys or tokens: one of the rows of the feature that it's for.</summary>
/// <param name="Key">The key of the reward's number wherever it's promised or granted: "miniEventKeys".</param>
/// <param name="Art">Its picture.</param>
/// <param name="Name">The token of its name; empty when the picture says enough.</param>
public sealed record CountedReward(string Key, string Art, string Name)
{
    /// <summary>All counted rewards, in the order in which they are shown.</summary>
    public static IReadOnlyList<CountedReward> All { get; } = [.. FeatureList.Rows<CountedReward>().OrderBy(row => row.Order)];
    public static CountedReward? Find(string? key) => All.FirstOrDefault(row => row.Key == key);

    public int Order { get; init; }
    /// <summary>The picture at the moment, when that changes.</summary>
    public Func<string>? Face { get; init; }
    public string Rarity { get; init; } = "RARE";
    /// <summary>The sign before the reward's number.</summary>
    public string Sign { get; init; } = "+";
    /// <summary>Whether the reward's card shows the name, and a number only when there are several.</summary>
    public bool IsThing { get; init; }
    /// <summary>A title and a text that explain the reward to players who tap it; null when it can't be looked at.</summary>
    public (string Title, string Text)? Note { get; init; }
    /// <summary>The event for which the reward counts, by its name in bundles.</summary>
    public string Event { get; init; } = Key;
}
