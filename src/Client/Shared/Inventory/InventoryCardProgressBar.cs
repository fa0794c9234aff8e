namespace Duzu;

/// <summary>Shows how many pieces of a thing the player has. It hides once there are enough.</summary>
public sealed class InventoryCardProgressBar : Component
{
    [Bound] private ProgressBar m_progressBar = null!;
    [Bound] private SceneObject Full = null!;
    [Bound] private Label m_progressString = null!;
    [Bound] private Picture m_icon = null!;

    public static string IconOf(string rarity) => Art.Pictures.Find("fragment", rarity)!;

    /// <param name="showsFull">Whether the bar stays when there are enough pieces.</param>
    public void SetProgress(string rarity, int progress, int maxprogress, bool showsFull = false)
    {
        Object.SetActive(progress < maxprogress || showsFull && maxprogress > 0);
        Full.SetActive(progress >= maxprogress);
        (m_progressBar.Max, m_progressBar.Value) = (Math.Max(1, maxprogress), progress);
        m_progressString.Text = $"{progress} / {maxprogress}";
        SetIcon(rarity);
    }

    private void SetIcon(string rarity) => m_icon.Art = IconOf(rarity);
}
