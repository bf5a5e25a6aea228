namespace Vantry.Game;

/// <summary>Shows the worth of a pack in percent of its price, or nothing if it is unknown.</summary>
internal sealed class WorthTag : UINode
{
    private readonly Text m_TxtSubtitles;

    public WorthTag()
        : base("Worth", 166, 50) =>
        m_TxtSubtitles = Add(new Surface("Tag", Surfaces.Tag) { Color = Theme.Stop }.Stretched())
            .Add(Ui.OutlinedText("", 22, Theme.Stop.Darken(0.55f)).Stretched(6, 4, 18));

    public string Worth
    {
        set
        {
            ActiveSelf = value != "";
            m_TxtSubtitles.Value = Texts.Get("UI/ShopTag/Rebates", value);
        }
    }
}

/// <summary>Shows when something will be gone, or nothing if there is no end.</summary>
internal sealed class PackTime : UINode
{
    private readonly Text m_TxtTime;

    public PackTime()
        : base("Time", 230, 40)
    {
        m_TxtTime = Add(Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 40).Stretched()).GetInChildren<Text>()!;
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => Show());
    }

    public int End
    {
        get;
        set
        {
            field = value;
            ActiveSelf = value > 0;
            Show();
        }
    }

    private void Show() => m_TxtTime.Value = Texts.Get("Pack/GoneIn", TimeUtility.FormatNowLeftTime_DayCh(End));
}

internal static class PackParts
{
    /// <summary>A scenery above the clouds with nothing in the foreground.</summary>
    public static readonly Scenery HighUp = new(
        Colors.Rgb(0x7CC8F0),
        Colors.Rgb(0xFFF1E2),
        Colors.Rgb(0xD6ECFA),
        Colors.Rgb(0xEAF4FF),
        "",
        190
    )
    {
        IsBare = true,
    };

    /// <summary>The picture on a month card: a window or the moon, with the elf who sits there.</summary>
    public static UINode CreateCardPicture(int card, float height)
    {
        var (picture, elf, light) =
            card == Card.WindowSeat
                ? ("Card/Window", Species.Glimmerly, "MonthCard/MonthCardALightEffEff")
                : ("Card/Month", Species.Puddlepip, "MonthCard/MonthCardBLightEff");
        var seat = Ui.Box(
            height,
            height,
            Ui.Picture(picture, height).AtAnchor(0.5f, 0.5f),
            new ElfView(elf, ElfBody.Cute, height * 0.67f).AtAnchor(0.5f, 0.14f)
        );
        Effects.PlayInForm(light, seat);
        return seat;
    }

    /// <summary>Plays the first animation of a figure once, and then repeats the other.</summary>
    public static FigureView Play(string effect, string first, string then)
    {
        var view = PackFigures.Create(effect);
        view.Figure.SetAnimation(first, loops: false, 0);
        view.Figure.AddAnimation(then, loops: true, 0);
        return view;
    }

    /// <summary>Creates the view of an elf, with or without a costume, by its id.</summary>
    public static ElfView Elf(int configId, float height) =>
        new(UIExtension.GetUIEntityAssetName(configId)["Elf/".Length..], ElfBody.Cute, height);

    public static void ShowGifts(LayoutBox parent, IEnumerable<CommonRewardInfo> gains, float size)
    {
        parent.DestroyChildren();
        foreach (var gain in gains)
        {
            parent.Add(UIExtension.Gift(gain, size));
        }
    }
}
