namespace Vantry.Game;

/// <summary>A club's badge.</summary>
public sealed class SocialClubIcon : UINode
{
    // The colours of the badges' caps.
    private static readonly SKColor[] s_Colors =
    [
        new(0xF2, 0xA9, 0x3B),
        new(0x8C, 0x7B, 0xE0),
        new(0xFF, 0x9E, 0x7A),
        new(0x8C, 0xCB, 0x4A),
        new(0xF2, 0x8F, 0xB0),
        new(0xC5, 0x8B, 0x5F),
        Theme.Calm,
    ];

    private readonly Image iconImage;

    public SocialClubIcon(float size, int id = 1)
        : base(nameof(SocialClubIcon), size, size)
    {
        Preferred = SizeDelta;
        iconImage = Add(new Image().Stretched());
        Init(id);
    }

    public int ID { get; private set; }

    public static SKColor ColorOf(int id) => s_Colors[id >= 1 && id <= s_Colors.Length ? id - 1 : 0];

    public void Init(int id)
    {
        ID = id;
        iconImage.Sprite = Sprites.Get(UIExtension.GetSocialClubIcon(id));
    }
}

/// <summary>A plate with the level of a club.</summary>
public sealed class SocialClubLevel : UINode
{
    private readonly Image m_levelBg;
    private readonly Text m_level;

    public SocialClubLevel(float width, int level = 1, int type = 0)
        : base(nameof(SocialClubLevel), width, width * 0.78f)
    {
        Preferred = SizeDelta;
        m_levelBg = Add(new Image().Stretched());
        m_level = Add(Ui.OutlinedText("", width * 0.44f, Theme.Ink.Darken(0.3f)).Stretched());
        Init(level, type);
    }

    /// <param name="type">1 for the plate that celebrates a new level.</param>
    public void Init(int level, int type = 0)
    {
        int icon = GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(level)?.LevelIcon ?? 1;
        m_level.Value = level.ToString(CultureInfo.InvariantCulture);
        m_levelBg.Sprite = Sprites.Get(type == 1 ? UIExtension.GetSocialClubLevelBg1(icon) : UIExtension.GetSocialClubLevelBg(icon));
    }
}

/// <summary>The tag that describes a club in a word or two; hidden if the club has none.</summary>
public sealed class SocialClubTag : UINode
{
    private readonly Badge m_ClubTag = new("", Theme.Title);

    public SocialClubTag(int tagId = 0, float width = 150)
        : base(nameof(SocialClubTag), width, 34)
    {
        Preferred = SizeDelta;
        Add(m_ClubTag.Stretched());
        Init(tagId);
    }

    public void Init(int tagId)
    {
        m_ClubTag.Label.Value = UIExtension.GetSocialClubTag(tagId);
        ActiveSelf = tagId > 0;
    }
}
