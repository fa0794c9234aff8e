/*
 * Fills a row on a profile with up to five medals and a count of the achievements that have all
 * their stars. Show keeps the person and calls Refresh, which takes the controller's own data for
 * the player's own profile while achievements run, and otherwise what the controller reads from
 * the person's model. OnPressed passes on whatever Refresh chose last.
 */
namespace Duzu;

/// <summary>A player's medals on their profile, those with most stars first. A press opens all achievements.</summary>
public sealed class MedalRow : Component, IProfilePart
{
    private const int Room = 5, MostStars = AchievementTask.MostStars;
    private const float NotYet = .35f;

    [Bound] private Column Medal = null!;
    [Bound] private Label AchievementStatsText = null!;
    [Bound] private SceneObject Medals = null!;
    [Bound] private ReddotNotif BadgeButton = null!;
    private PlayerProfileModel person_ = new();
    private Achievement? shown_;
    private bool isSelf_;

    /// <summary>
    /// Only the player's own row depends on the controller's data, so a change there leaves other
    /// profiles alone.
    /// </summary>
    protected override void OnCreated() => Follow(AchievementController.Instance.Changed, () => { if (isSelf_) Refresh(); });

    public void Show(PlayerProfileModel person)
    {
        (person_, isSelf_) = (person, person.pid == UserController.GetCurrentUser()?.Pid);
        if (isSelf_) AchievementController.Instance.FetchAchievementData();
        Refresh();
    }

    private void Refresh()
    {
        shown_ = isSelf_ && AchievementController.Instance.IsAchievementRunning()
            ? AchievementController.Instance.AchievementData
            : AchievementController.Instance.Read(person_);
        Object.SetActive(shown_ != null);
        if (shown_ == null) return;
        AchievementStatsText.Text = $"{shown_.TaskData.Values.Count(task => task.GetTotalStars() == MostStars)} / {shown_.TaskData.Count}";
        BadgeButton.UpdateNum(isSelf_ ? shown_.GetClaimableTaskCount() : 0);
        // The bound Medal is the pattern for the copies below, so it has to survive. The array
        // keeps the loop independent of the children that it destroys.
        foreach (var old in Medals.Children.Where(child => child != Medal.Object).ToArray()) old.Destroy();
        foreach (var (id, task) in shown_.TaskData.OrderByDescending(task => task.Value.GetTotalStars()).Take(Room))
        {
            var (view, stars) = (Views.Copy(Medal, Medals).Object, task.GetTotalStars());
            var pictures = view.GetComponentsInChildren<Picture>(true).ToArray();
            // The order of the pictures in the view counts: the first is the medal, the next ones
            // are its stars from left to right in the list. With 2 stars, pictures 1 and 2 are
            // filled and the rest empty.
            pictures[0].Art = AchievementController.ArtOf(id);
            pictures[0].Color = pictures[0].Color.WithAlpha((byte)(stars > 0 ? 255 : 255 * NotYet));
            for (var star = 1; star <= MostStars; star++) pictures[star].Art = star <= stars ? "Art/star" : "Art/star-empty";
        }
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        AchievementProfile.Open(shown_, isSelf_, person_.pid);
    }
}
