namespace Duzu;

/// <summary>What a chest holds at least and at most, with pictures. A row of who knows chests.</summary>
public sealed record ChestAmounts(Func<string, IEnumerable<(string Art, string Text)>> Of)
{
    public static (string Art, string Text)[] Find(string type) => [.. FeatureList.Rows<ChestAmounts>().SelectMany(row => row.Of(type))];
}
