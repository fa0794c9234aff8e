namespace Duzu;

/// <summary>One of the pictures that a player can choose.</summary>
public sealed class AvatarSelectCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private SceneObject adIcon = null!;

    public string Id { get; private set; } = "";

    /// <summary>Whether the player has to watch a clip before they can choose the picture.</summary>
    public bool IsLocked { get => adIcon.ActiveSelf; set => adIcon.SetActive(value); }

    public void Setup(string id, Action<AvatarSelectCard> onClicked)
    {
        Id = id;
        Icon.Art = Portrait.ArtOf("", int.Parse(id, System.Globalization.CultureInfo.InvariantCulture));
        GetComponent<Toggle>()!.Changed += isOn => { if (isOn) onClicked(this); };
    }

    /// <summary>Shows the player's picture from a linked account. Without one the card is hidden.</summary>
    public async Task ShowOwn(string pid)
    {
        Object.SetActive(LoginAccountController.Instance.OwnPicture.Length > 0);
        if (Object.ActiveSelf && await ProfilePictures.Of(pid) is { } picture && this.Exists()) Icon.Image = picture;
    }

    public void Select(bool isSelected) => GetComponent<Toggle>()!.SetSilently(isSelected);
}
