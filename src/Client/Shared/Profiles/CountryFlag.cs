namespace Duzu;

/// <summary>A country's flag, or its letters on a plain one.</summary>
public sealed class CountryFlag : Component
{
    private const string World = "flag-world";

    [Bound] private Label Letters = null!;

    public void Show(Country country)
    {
        var isKnown = country.icon != World || country.order < 999;
        GetComponent<Picture>()!.Art = "Art/" + (isKnown ? country.icon : "flag-plain");
        Letters.Text = isKnown ? "" : country.id;
    }
}
