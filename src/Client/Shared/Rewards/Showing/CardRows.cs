using System.Numerics;

namespace Duzu;

/// <summary>Arranges any number of cards in equal rows around the middle, as large as there is room.</summary>
public sealed class CardRows : Component
{
    public const float Gap = 28;

    /// <summary>The largest scale of the cards.</summary>
    public float Largest = 1;

    /// <summary>The cards in the order in which they came: one that is brought to the front keeps its place.</summary>
    private List<SceneObject> cards_ = [];

    protected override void OnRectChanged() => Arrange();

    /// <summary>Arranges the cards anew, after some have come or gone.</summary>
    public void Arrange()
    {
        cards_ = [.. cards_.Intersect(Object.Children).Union(Object.Children)];
        var cards = cards_.Where(card => card.ActiveSelf).Select(card => card.Frame).ToArray();
        if (cards.Length == 0) return;
        foreach (var (card, home) in cards.Zip(Arrange(cards.Length, Frame.Size, cards[0].Size, Largest)))
            (card.AnchoredPosition, card.Scale) = (home.Place, new(home.Scale));
    }

    /// <param name="count">How many cards.</param>
    /// <param name="room">The room for all cards.</param>
    /// <param name="card">The size of one.</param>
    /// <param name="largest">The largest scale of the cards.</param>
    public static (Vector2 Place, float Scale)[] Arrange(int count, Vector2 room, Vector2 card, float largest)
    {
        card += new Vector2(Gap);
        var (columns, scale) = (1, 0f);
        for (var tried = 1; tried <= count; tried++)
        {
            var rows = (count + tried - 1) / tried;
            var fitting = Math.Min(largest, Math.Min((room.X + Gap) / (tried * card.X), (room.Y + Gap) / (rows * card.Y)));
            if (fitting >= scale) (columns, scale) = (tried, fitting);
        }
        var lines = (count + columns - 1) / columns;
        // Equally long rows look better than a last one with a single card.
        columns = (count + lines - 1) / Math.Max(1, lines);
        return [.. Enumerable.Range(0, count).Select(i =>
        {
            var (row, column) = (i / columns, i % columns);
            var inRow = Math.Min(columns, count - row * columns);
            return (new Vector2((column - (inRow - 1) / 2f) * card.X, ((lines - 1) / 2f - row) * card.Y) * scale, scale);
        })];
    }
}
