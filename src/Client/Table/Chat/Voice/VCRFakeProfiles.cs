/*
 * Draws a made-up person to suit a player's country. GetFakeProfileBasedonRegion turns the country
 * code into an area with the sets of VCRRegions, takes a random name from that area's list and
 * works out the picture from the name's place in it. The area ties the two tables together, so one
 * that can be returned needs a list with at least one name. Nothing is remembered between calls:
 * the same person may come twice running.
 */
namespace Duzu;

public static class VCRRegions
{
    /// <summary>
    /// A member's name, not its number, becomes the area text of a profile, so renaming one changes
    /// that text.
    /// </summary>
    public enum Area { ME = 0, LATAM = 1, INDIA = 2, WEST = 3 }

    /// <summary>
    /// Codes are matched exactly, in capitals: "in" is in no set and ends up in WEST. Keep a code
    /// in one set only, or the order of the search decides its area.
    /// </summary>
    public static readonly Dictionary<Area, HashSet<string>> AreaCountryMap = new()
    {
        [Area.ME] = Codes("AE QA SA KW BH OM EG MA DZ TN JO SY IQ SD YE LB LY PS"),
        [Area.LATAM] = Codes("US GB CA AU NZ IE FJ MX AR CO ES PE CL VE EC BO UY PY CU DO PR BR PT AO MZ CV GW TL ST"),
        [Area.INDIA] = Codes("IN PK BD NP LK MV BT AF"),
        [Area.WEST] = Codes("FR BE SN CI CD HT MG NE ML BF TG BJ CF GA CG TD KM DJ GN CN TW SG MY HK MO RU BY KZ UA KG TJ TM PL CH DE AT LI LU "
            + "JP KR KP SE NO DK FI IS NG KE ZA ET TZ UG RW GH ZM ZW MW BW NA LS SZ CM GM SL LR VN TH ID PH KH LA MM BN"),
    };

    /// <summary>
    /// Splits at single spaces, so a line that is continued must end with one: without it "LU" and
    /// "JP" would become the single code "LUJP".
    /// </summary>
    private static HashSet<string> Codes(string codes) => [.. codes.Split(' ')];
}

/// <summary>A person who doesn't exist.</summary>
/// <param name="name">Their name.</param>
/// <param name="area">Where they would live.</param>
/// <param name="avatar">Their picture.</param>
public sealed record VCRFakeProfileInfo(string name, string area, int avatar);

/// <summary>Made-up people who ask players into voice rooms, where a server wants that.</summary>
public static class VCRFakeProfiles
{
    private const int Avatars = 8;

    /// <summary>
    /// The lists may differ in length. A name's place decides its picture, so a name put in the
    /// middle changes the pictures of those after it.
    /// </summary>
    private static readonly Dictionary<VCRRegions.Area, string[]> fakeProfiles = new()
    {
        [VCRRegions.Area.ME] =
        [
            "Amal Haddad", "Bassam Khoury", "Dalia Nasser", "Faris Mansour", "Ghada Saleh", "Hadi Karam", "Iman Farouk", "Jamil Aziz",
            "Kenza Alaoui", "Layla Hamdan",
            "Majid Rahmani", "Nadia Sabbagh", "Omar Tahan", "Qasim Darwish", "Rania Shaheen", "Sami Bishara", "Tala Zayed", "Usama Jaber",
            "Walid Hakim", "Yara Naji",
            "Zain Barakat", "Aya Masri", "Bilal Sharif", "Dina Awad", "Fadi Salim", "Hala Younes", "Karim Bazzi", "Lina Qadri", "Nour Halabi", "Rami Daher",
        ],
        [VCRRegions.Area.LATAM] =
        [
            "Ana Morales", "Bruno Castro", "Camila Rojas", "Diego Fuentes", "Elena Vargas", "Felipe Duarte", "Gloria Mendes", "Hugo Paredes",
            "Isabel Campos", "Javier Luna",
            "Karina Soto", "Lucas Ribeiro", "Marta Aguilar", "Nicolas Vega", "Olivia Torres", "Pablo Herrera", "Quique Salas", "Renata Lima",
            "Sergio Navarro", "Teresa Molina",
            "Valeria Cruz", "Tomas Ibarra", "Bianca Moura", "Carlos Peña", "Daniela Reyes", "Emilio Bravo", "Fernanda Alves", "Gabriel Ortiz",
            "Lorena Silva", "Mateo Rivas",
        ],
        [VCRRegions.Area.INDIA] =
        [
            "Aarti Sharma", "Bharat Rao", "Chitra Nair", "Deepak Verma", "Esha Kapoor", "Farhan Ali", "Gita Iyer", "Harish Patel", "Ila Bose", "Jaya Menon",
            "Kabir Singh", "Lata Joshi",
            "Mohan Das", "Neha Gupta", "Om Prakash", "Pooja Reddy", "Rahul Mehta", "Sana Khan", "Tarun Sen", "Uma Pillai", "Vikram Shah",
            "Yash Malhotra", "Zoya Mirza",
        ],
        [VCRRegions.Area.WEST] =
        [
            "Anna Berger", "Claire Moreau", "Erik Lund", "Greta Vogel", "Henri Lambert", "Ines Weber", "Jonas Keller", "Lea Fontaine", "Mikko Laine",
            "Nina Dahl", "Oskar Nowak", "Sofie Maes",
        ],
    };

    public static VCRRegions.Area GetAreaFromCountryCode(string countryCode)
    {
        foreach (var (area, codes) in VCRRegions.AreaCountryMap)
            if (codes.Contains(countryCode)) return area;
        // An unknown or empty code lands here, with the same result as a code listed under WEST.
        return VCRRegions.Area.WEST;
    }

    public static VCRFakeProfileInfo GetFakeProfileBasedonRegion(string countryCode)
    {
        var area = GetAreaFromCountryCode(countryCode);
        var index = Utils.GetRandomNumber(0, fakeProfiles[area].Length);
        // Pictures are numbered from 1 to 8 and repeat along the list: index 7 gives 8, index 8
        // gives 1 again, and index 11 gives 4. A name thus keeps its picture.
        return new(fakeProfiles[area][index], $"{area}", 1 + index % Avatars);
    }
}
