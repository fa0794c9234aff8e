namespace Duzu;

/// <summary>Tells what a chest holds at least and at most, with pictures: a row of the feature that knows chests.</summary>
public sealed record ChestAmounts(Func<string, IEnumerable<(string Art, string Text)>> Of)
{
    public static (string Art, string Text)[] Find(string type) => [.. FeatureList.Rows<ChestAmounts>().SelectMany(row => row.Of(type))];
}
