namespace Duzu;

/// <summary>A name in gold or diamond, as the season's pass gives it, in place of the plain one.</summary>
public sealed class NameInGold : Component
{
    [Bound] private Label NameText = null!;

    /// <param name="name">The player's name.</param>
    /// <param name="look">"gold", "diamond", or nothing for a plain name.</param>
    /// <returns>Whether the name has a look; a plain name is shown by another label.</returns>
    public bool Activate(string name, string look)
    {
        Object.SetActive(look.Length > 0);
        NameText.UpdateTextAndRefresh(name);
        NameText.GetComponent<Looks>()!.Set("diamond", look == "diamond");
        return look.Length > 0;
    }
}
