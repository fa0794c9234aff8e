namespace Duzu;

/// <summary>Something that players are told of: a view, and what stands in it.</summary>
public sealed class PromoData
{
    /// <summary>Who has seen it often enough is told by it.</summary>
    public string id = "";
    /// <summary>Of the client's promotions: "PromoPopup".</summary>
    public string view = "PromoPopup";
    /// <summary>Texts.</summary>
    public string title = "", message = "", button_text = "";
    /// <summary>"Art/friends"; empty for none.</summary>
    public string image = "";
    /// <summary>One that the server brings: a bundle with a picture of that name. The promotion waits for it.</summary>
    public string image_url = "";
    /// <summary>What statistics call its popup.</summary>
    public string popup_name = "";
    /// <summary>Where the button leads: "/store/coins" in the game, or a page.</summary>
    public string url = "";
    /// <summary>Without an address the button may lead to the choice of a language: <see cref="ChooseLanguage"/>.</summary>
    public int action;
    public const int ChooseLanguage = 4;
    /// <summary>It's only there while these are on sale: "coins".</summary>
    public string sale = "";
    /// <summary>0 for no limit.</summary>
    public int showCount;
    /// <summary>So often on a day, each time in another visit to the lobby; 0 for once, as offers do.</summary>
    public int showCountPerDay;
    /// <summary>The power-up it tells of, by its number, or "reroll": who has used it knows.</summary>
    public string powerup = "";
    /// <summary>What the player must be like at the moment, such as { "WalletRange": { "max": 600 } }.</summary>
    public JSONNode clientConditions = JSONNode.None;
}
