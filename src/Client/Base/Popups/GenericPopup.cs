namespace Duzu;

/// <summary>The plainest message: two texts as they stand, and buttons that only close it.</summary>
public class GenericPopup : PopupBase
{
    [Bound] public Label Header = null!, Body = null!;
    [Bound] public Button Primary = null!, Secondary = null!, Continue = null!;

    protected override void OnStarted()
    {
        foreach (var button in new[] { Primary, Secondary, Continue }) button.SetClickListener(Close);
    }

    /// <param name="showBoth">Whether there are two buttons instead of one.</param>
    public void Initialize(string header, string body, bool showBoth)
    {
        Header.UpdateTextAndRefresh(header);
        Body.UpdateTextAndRefresh(body);
        Primary.Object.SetActive(showBoth);
        Secondary.Object.SetActive(showBoth);
        Continue.Object.SetActive(!showBoth);
    }

    private void Close()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}
