using System.Numerics;

namespace Duzu;

/// <summary>The players of a game as their pawns, each on the place they have won.</summary>
public sealed class Podium : Component
{
    private const float Apart = 120, OfTwo = .8f, Winner = 1.2f, NameHeight = 54;
    /// <summary>The places for the players' feet: beside the podium, on the first place, the second, the third.</summary>
    private static readonly Vector2[] places_ = [new(510, 10), new(0, 287), new(-262, 215), new(262, 167)];

    [Bound] private LobbyFigure Figure = null!;
    private readonly List<LobbyFigure> figures_ = [];

    public void Show(IEnumerable<LastGame.Player> all)
    {
        foreach (var figure in figures_) figure.Object.Destroy();
        figures_.Clear();
        foreach (var place in all.GroupBy(player => player.Place is >= 1 and <= 3 ? player.Place : 0))
        {
            var players = place.ToArray();
            for (var i = 0; i < players.Length; i++)
            {
                var figure = Views.Copy(Figure, Object);
                figure.Show(players[i]);
                figure.Frame.AnchoredPosition = places_[place.Key] + new Vector2((i - (players.Length - 1) / 2f) * Apart, 0);
                // Names are broader than pawns: every other one stands higher.
                if (players.Length > 1 && i % 2 == 0) figure.Frame.Size += new Vector2(0, NameHeight);
                // The winner wears a crown, which makes the pawn below it small.
                figure.Frame.Scale = new(players.Length > 1 ? OfTwo : place.Key == 1 ? Winner : 1);
                figures_.Add(figure);
            }
        }
    }
}
