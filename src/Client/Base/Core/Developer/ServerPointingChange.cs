namespace Duzu;

/// <summary>Lets developers lead the game to another server.</summary>
public sealed class ServerPointingChange : Component
{
    [Bound] private TextField urlInputField = null!;
    [Bound] private Toggle useIP = null!;
    [Bound] private Label displayURL = null!;

    protected override void OnEnabled() => ShowAddress();

    /// <summary>
    /// Stores the typed address. A mere name stands for one of the development servers; an empty field leads back to the usual server at the next start.
    /// </summary>
    private void SaveOverridenDevAddress()
    {
        var typed = urlInputField.Text;
        DuzuCache.DevServerAddress = typed.Trim().Length == 0 ? ""
            : useIP.IsOn ? "http://" + typed
            : $"http://{typed.Trim().ToLowerInvariant()}.{ConstantsDuzu.DevelopmentDomain}";
        ConfigurationController.Instance.OverrideServer();
        ShowAddress();
    }

    private void ShowAddress() => displayURL.Text = DuzuCache.DevServerAddress is { Length: > 0 } address ? address : ConstantsDuzu.serverAddress;
}
