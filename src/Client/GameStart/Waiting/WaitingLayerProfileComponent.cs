/*
 * Shows one seat of a table that is filling up. An empty pid_ means a free seat: Reset empties it
 * and, if Searches is set, lets faces go by on a timer, while SetPlayerInfo fills it and stops
 * them. Disabling the component cancels the timer, and enabling it resumes the search if the seat
 * is still free.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>A place at a table that fills: faces go by until somebody has been found.</summary>
public sealed class WaitingLayerProfileComponent : Component
{
    private const int LongestName = 12;
    private const float SearchStep = .12f, SearchOpacity = .45f;

    /// <summary>Strangers are being looked for; friends are just awaited.</summary>
    public bool Searches = true;
    [Bound] private Portrait ProfilePicObj = null!;
    [Bound] private Label Name = null!;
    [Bound(Optional = true)] private SceneObject? Coinlayer = null;
    [Bound(Optional = true)] private Label? CoinAmount = null;
    /// <summary>
    /// Isn't set back, so a resumed search goes on with the next face.
    /// </summary>
    private int face_;
    private string pid_ = "";

    /// <summary>Empty again: the search goes on.</summary>
    /// <param name="colour">That whoever comes will play with.</param>
    public void Reset(SKColor colour)
    {
        ProfilePicObj.SetColour(colour);
        Reset();
    }

    private void Reset()
    {
        pid_ = "";
        Name.Text = "";
        Coinlayer?.SetActive(false);
        // Repeated resets don't start a second timer. A reset while the component isn't running
        // starts none, and OnEnabled makes up for it.
        if (!Searches) ProfilePicObj.Clear();
        else if (IsRunning && !IsScheduled(nameof(ShowNextFace))) Schedule(ShowNextFace, 0, SearchStep);
    }

    protected override void OnEnabled()
    {
        if (pid_.Length == 0) Reset();
    }

    protected override void OnDisabled() => StopSearch();
    public void StopSearch() => CancelAll();

    private void ShowNextFace()
    {
        ProfilePicObj.Show("", ++face_);
        ProfilePicObj.Opacity = SearchOpacity;
    }

    public void SetPlayerInfo(GamePlayer player)
    {
        // The same player again changes nothing, so repeated updates don't replay the punch.
        if (pid_ == player.Pid) return;
        pid_ = player.Pid;
        // Must come before the portrait is set, or the next tick would replace it with another
        // face.
        StopSearch();
        ProfilePicObj.Opacity = 1;
        ProfilePicObj.Show(player.Pid, player.SnAvt);
        ProfilePicObj.SetColour(GameController.Instance.GetColorOfPlayer(player.Index, true));
        if (player.Index == GameController.Instance.MyIndex) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(Utils.TruncateString(player.Name, LongestName, ".."));
        Coinlayer?.SetActive(true);
        if (CoinAmount != null) CoinAmount.Text = Utils.GetLocaleNumber(GameController.Instance.GetBetAmount());
        Utils.PunchScale(ProfilePicObj.Object);
    }
}
