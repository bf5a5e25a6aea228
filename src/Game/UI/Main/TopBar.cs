/*
 * Builds the strip at the top of the main screen and keeps it up to date. The constructor lays out
 * the nodes once; Open then ties them to a scope, subscribes to the update events and fills
 * everything in, so that the strip is right before the first event comes. RefreshUserInfo and
 * RefreshGameTime read the managers anew, while a power event brings its number along. Head, frame
 * and weather product go through Show, which swaps an entity only when its id differs. The power
 * and weather buttons share one tip.
 */
namespace Vantry.Game;

/// <summary>The player, the purses, the clock and the weather.</summary>
public sealed class TopBar : UINode
{
    private readonly UINode m_HeadParent, m_HeadFrameParent, m_WeatherProduct;
    private readonly Badge m_TxtLevel;
    private readonly Text m_TxtPower, m_TxtGameTime;
    private readonly Image m_ImgWeatherIcon;
    private readonly Button m_BtnWeather;
    private readonly TopBarTip m_Tip = new();
    /// <summary>
    /// The scope given to the latest Open, in which Show opens its entities. It starts as an own
    /// scope so that it is never null.
    /// </summary>
    private Scope m_WhileOpen = new();

    public TopBar() : base("TopBar")
    {
        Stretch();
        // Wide enough for any window.
        Add(new Surface("TopShade", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Down(rect, Theme.SeaDeep.Dark(0.5f).Fade(0.42f), Theme.SeaDeep.Fade(0))), 0)
        {
            AnchorMin = new Vector2(0, 1), AnchorMax = Vector2.One, Pivot = new Vector2(0.5f, 1), SizeDelta = new Vector2(2400, 150)
        });
        var head = Add(new Button("BtnUserInfo").Sized(104, 104).At(0, 1, 12, -12));
        head.Clicked += static () => GameEntry.UI.OpenUIForm(UIFormId.PlayerLevelExplainForm);
        m_HeadParent = head.Add(new UINode("HeadParent").Over());
        m_HeadFrameParent = head.Add(new UINode("HeadFrameParent").Over());
        m_TxtLevel = head.Add(new Badge("", Theme.Title).Sized(54, 30).At(0.5f, 0, 0, -8));
        m_TxtPower = Purse("Power", "Item/Currency/6", 138, 140);
        // Purse hands back the text inside the box, so the box itself, which the button covers and
        // the tip hangs under, is its parent.
        var power = (UINode)m_TxtPower.Parent!;
        power.Add(new Button("BtnPower").OnClicked(() => m_Tip.Toggle(power, 470, TellPower)).Over());
        m_TxtGameTime = Purse("Time", "WeatherIcon/1", 300, 190);
        var clock = m_TxtGameTime.Parent!;
        clock.Add(new Button("BtnClock").OnClicked(OnBtnClock).Over());
        // The name that Purse gives its picture; the two must stay the same for the icon to be
        // found.
        m_ImgWeatherIcon = clock.Find<Image>("Icon")!;
        m_BtnWeather = clock.Add(new Button("BtnWeather").OnClicked(OnBtnWeather).Sized(56, 56).At(0, 0.5f, -14));
        m_WeatherProduct = Add(new UINode("WeatherProduct").Sized(46, 46).At(0, 1, 496, -68));
        Add(m_Tip);
    }

    public void Open(Scope whileOpen)
    {
        // Must come before the refreshes below, since Show opens entities in this scope.
        m_WhileOpen = whileOpen;
        m_Tip.Hide();
        whileOpen.Subscribe<UserPersonalityUpdateEventArgs>(_ => RefreshUserInfo());
        whileOpen.Subscribe<UserLevelUpdateEventArgs>(_ => RefreshUserInfo());
        whileOpen.Subscribe<ElfPowerUpdateEventArgs>(e => m_TxtPower.Value = Plain(e.Power));
        whileOpen.Subscribe<GameTimeUpdateEventArgs>(_ => RefreshGameTime());
        whileOpen.Subscribe<WeatherUpdateEventArgs>(_ => RefreshGameTime());
        RefreshUserInfo();
        RefreshGameTime();
    }

    private static string Plain(int number) => number.ToString(CultureInfo.InvariantCulture);

    private void RefreshUserInfo()
    {
        var player = UserDataManager.Instance;
        Show(player.GetHeadId(), m_HeadParent);
        Show(player.GetHeadFrameId(), m_HeadFrameParent);
        m_TxtLevel.Label.Value = Plain(player.GetLevel());
        m_TxtPower.Value = Plain(player.GetElfPower());
    }

    private void Show(int personality, UINode parent)
    {
        // A parent without an entity counts as showing 0, so asking for 0 there opens nothing.
        // With 5 shown, 5 again returns here, and 7 closes 5 and opens 7. Level events come
        // through here too, and without this check each would reopen the head.
        if ((parent.Children is [UIEntityItem shown, ..] ? shown.ConfigId : 0) == personality)
        {
            return;
        }
        if (parent.Children is [UIEntityItem old, ..])
        {
            GameEntry.UIEntity.TryCloseUIEntity(old.SerialId);
        }
        m_WhileOpen.OpenUIEntity(personality, new UIEntityItemParam { configID = personality, parent = parent });
    }

    private void RefreshGameTime()
    {
        m_TxtGameTime.Value = Texts.Get("Time/Name/Title") + Texts.Get("Time/Name/" + Plain(GameTimeMgr.Instance.CurrentTime));
        m_BtnWeather.ActiveSelf = WeatherMgr.Instance.CurrDRWeather != null;
        // The weather's own icon comes first. Without weather, or where it names no icon, the day
        // gives "WeatherIcon/1" and the night "WeatherIcon/2".
        string sky = WeatherMgr.Instance.CurrDRWeather?.IconPath ?? (GameTimeMgr.Instance.IsDay ? "1" : "2");
        m_ImgWeatherIcon.Sprite = Sprites.Get("WeatherIcon/" + sky);
        // What this weather leaves on the island.
        if (WeatherMgr.Instance.CurrDRWeather is { TianQiJiCreation: not 0 } weather)
        {
            Show(weather.TianQiJiCreation, m_WeatherProduct);
        }
    }

    private static void OnBtnClock()
    {
        if (AccountCtrl.Instance.IsOpenGM)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GMForm);
        }
    }

    private void OnBtnWeather()
    {
        // Read again at the press, because the button's visibility only reflects the last refresh.
        if (WeatherMgr.Instance.CurrDRWeather is { } weather)
        {
            // The purse is given as the sign, not the button: Toggle places the tip by the sign's
            // AnchoredPosition, and the button's is relative to the purse.
            m_Tip.Toggle((UINode)m_BtnWeather.Parent!, 240, content => content.Add(Ui.Paragraph(weather.Desc, Role.Body, 0.5f)));
        }
    }

    /// <summary>
    /// Runs inside Toggle, after WhileShown has been restarted and the old content destroyed.
    /// Toggle measures the content right afterwards, so all rows must be added before this returns.
    /// </summary>
    private void TellPower(LinearBox content)
    {
        var power = GameEntry.ConfigTable.Tables.DTItemCurrencyDef.Get((int)CurrencyType.Power);
        content.Add(Ui.Text(power.Name, Role.Heading));
        content.Add(Ui.Paragraph(power.Desc, Role.Note));
        var access = content.Add(Ui.Column());
        ChannelRows.Fill(m_Tip.WhileShown, access, power.ID);
    }

    /// <summary>
    /// Returns the text, through which callers set the amount and reach the box as its parent. The
    /// text keeps 36 free on the left for the icon.
    /// </summary>
    private Text Purse(string name, string icon, float x, float width)
    {
        var purse = Add(new Surface("Purse", Surfaces.Purse, 3).Named(name).Sized(width, 38).At(0, 1, x, -72));
        purse.Add(Ui.Picture(icon, 46).Named("Icon").At(0, 0.5f, -9));
        return purse.Add(Ui.Text("", Role.Label, 0.5f).Over(36, 0, 8));
    }
}
