namespace Duzu;

/// <summary>Shows who plays whom: half of the players on each side, the winners towards the cup in the middle.</summary>
public sealed class TournamentTreeView : Component
{
    private const int Players = 8, Rounds = 3;
    private const float Width = 1120, Height = 480, Thick = 10, Overhang = 16;
    /// <summary>The middles of each round's faces, from the edge, and the sizes of the faces.</summary>
    private static readonly float[] columns_ = [52, 206, 364], sizes_ = [92, 120, 88];

    [Bound] private Frame Whole = null!;
    [Bound] private TournamentSeat Seat = null!;
    [Bound] private Shape Line = null!;
    /// <summary>The seats by round, from the top of the left side to the foot of the right one.</summary>
    private readonly List<TournamentSeat[]> seats_ = [];
    private readonly List<(Shape Across, Shape Down)[]> lines_ = [];

    private static (float X, float Y) PlaceOf(int round, int seat)
    {
        var half = Players >> (round + 1);
        var (x, row) = (columns_[round], seat % half);
        return (seat < half ? x : Width - x, Height * (row + .5f) / half);
    }

    protected override void OnCreated()
    {
        for (var round = 0; round < Rounds; round++)
            lines_.Add([.. Enumerable.Range(0, Players >> round).Select(seat => round < Rounds - 1 ? MakeLines(round, seat) : (null!, null!))]);
        for (var round = 0; round < Rounds; round++) seats_.Add([.. Enumerable.Range(0, Players >> round).Select(seat =>
        {
            var (face, (x, y), size) = (Views.Copy(Seat, Whole.Object), PlaceOf(round, seat), sizes_[round]);
            face.Frame.Put(x - size / 2, y - size / 2, size, size);
            return face;
        })]);
    }

    protected override void OnRectChanged() => Whole.Scale = new(MathF.Min(1, MathF.Min((Frame.Width + Overhang) / Width, Frame.Height / Height)));

    /// <summary>Draws the lines from a face to the height of the next round's, and over to it.</summary>
    private (Shape, Shape) MakeLines(int round, int seat)
    {
        var ((x, y), (nextX, nextY)) = (PlaceOf(round, seat), PlaceOf(round + 1, seat / 2));
        var (across, down, bend) = (Views.Copy(Line, Whole.Object), Views.Copy(Line, Whole.Object), (x + nextX) / 2);
        across.Frame.Put(Math.Min(x, bend), y - Thick / 2, Math.Abs(bend - x), Thick);
        down.Frame.Put(bend - Thick / 2, Math.Min(y, nextY) - Thick / 2, Thick, Math.Abs(nextY - y) + Thick);
        return (across, down);
    }

    public void Show(TournamentTree? tree)
    {
        for (var round = 0; round < Rounds; round++)
        {
            var matches = tree?.matches.Where(match => match.round == round + 1).ToArray() ?? [];
            for (var seat = 0; seat < seats_[round].Length; seat++)
            {
                var match = matches.ElementAtOrDefault(seat / 2);
                var number = match == null ? -1 : seat % 2 == 0 ? match.one : match.other;
                // Before the draw players stand as they have entered.
                if (match == null && round == 0 && tree != null && seat < tree.players.Length) number = seat;
                var hasWon = match?.winner == number && number >= 0;
                seats_[round][seat].Show(number < 0 ? null : tree!.players[number], isOut: match?.winner >= 0 && !hasWon);
                if (round == Rounds - 1) continue;
                foreach (var line in new[] { lines_[round][seat].Across, lines_[round][seat].Down })
                {
                    line.GetComponent<Looks>()!.Set("won", hasWon);
                    // Before the draw, neighbours aren't opponents yet.
                    line.Object.SetActive(round > 0 || match != null || tree == null);
                }
            }
        }
    }
}

/// <summary>A player in the tree, or a place that is still open.</summary>
public sealed class TournamentSeat : Component
{
    [Bound] private Portrait Face = null!;
    [Bound] private SceneObject Open = null!;

    public void Show(TournamentPlayer? player, bool isOut)
    {
        Face.Object.SetActive(player != null);
        Open.SetActive(player == null);
        GetComponent<Looks>()!.Set("me", player != null && player.pid == UserController.GetCurrentUser()?.Pid);
        GetComponent<CanvasGroup>()!.Opacity = isOut ? .4f : 1;
        if (player != null) Face.Show(player.pid, player.avatar);
    }
}
