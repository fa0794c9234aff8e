namespace Duzu;

/// <summary>A player's name: plain, or in gold or diamond where that has been won.</summary>
public sealed class PlayerNameUI : Component
{
    [Bound] private Label Name = null!;
    [Bound] private NameInGold GoldPassName = null!;

    /// <param name="name">The player's name.</param>
    /// <param name="look">"gold", "diamond", or nothing for a plain name.</param>
    public void SetData(string name, string look)
    {
        Name.UpdateTextAndRefresh(name);
        Name.Object.SetActive(!GoldPassName.Activate(name, look));
    }
}
