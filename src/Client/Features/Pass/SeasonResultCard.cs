namespace Duzu;

/// <summary>Below a result: how far the game has brought the player in the season.</summary>
public sealed class SeasonResultCard : Component
{
    [Bound] private Label SeasonName = null!, Added = null!, Points = null!;
    [Bound] private ProgressBar Bar = null!;

    public void Show(string season, string added, long points, long needed)
    {
        SeasonName.UpdateTokenAndRefresh(season);
        Added.Text = added;
        Points.Text = $"{points} / {needed}";
        (Bar.Max, Bar.Value) = (needed, points);
    }
}
