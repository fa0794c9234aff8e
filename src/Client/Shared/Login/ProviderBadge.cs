/*
 * Marks a badge with its provider's initial and look.
 */
namespace Duzu;

/// <summary>Tells providers apart at a glance.</summary>
public sealed class ProviderBadge : Component
{
    [Bound] private Label Initial = null!;

    public void Show(string provider)
    {
        // An empty display name would throw here.
        Initial.Text = LoginAccountController.GetProviderDisplayName(provider)[..1];
        // Unsets the other looks too, so a badge can be reused.
        foreach (var name in LoginAccountController.GetProviderOrder()) GetComponent<Looks>()!.Set(name, name == provider);
    }
}
