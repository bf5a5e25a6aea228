/*
 * Draws the places of the weather collection on lines and handles taps on them. RefreshView
 * rebuilds the lines from the activity's list, and each item reports its tap to FillHandle, which
 * hangs the item up, previews its reward or opens its access form. The item class picks its look
 * from the same two facts, filled and found, so a change to one choice must be made in the other
 * too. The shop form takes its packs from the same activity.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The page of the weather collection: three washing lines under a rainbow, with room for nine items.</summary>
public sealed class WeatherActivityView : ActivityUISubView
{
    private const int c_ItemsPerLine = 3;
    private const float c_SheetHeight = 316;
    private const float c_Top = 174;
    private const float c_LineHeight = 286;
    private const float c_StepX = 237;

    private readonly UINode m_Lines;
    private readonly RewardPreview rewardPreviewObj;
    private readonly TextButton m_Shop;

    public WeatherActivityView()
    {
        var page = Add(
            new ScenePage(
                Texts.Get("Function/WeatherActivity"),
                Scenery.Shore with
                {
                    Sky = Colors.Rgb(0x8CC4F0),
                    LowerSky = Colors.Rgb(0xFFE6D8),
                    Ground = Theme.GrassB,
                    HorizonHeight = 420,
                    Props = "Thing/Bush@0.04,300*1.6 Thing/PinkTree@0.97,330*2 Thing/Flowers@0.1,170*1.6",
                },
                c_SheetHeight
            )
            {
                Close = CloseForm,
            }
        );
        page.Add(TimeLeft().FromTopLeft(18, 24));
        page.Add(Help("WeatherActivity").FromTopLeft(22, 78, 56, 56));
        page.Scene.With(
            new Surface("Rainbow", WeekSurfaces.Rainbow).FromTopLeft(-30, 110, 810, 560),
            new UINode("Lines").As(out m_Lines).Stretched()
        );
        page.Sheet.With(
            Ui.Text(Texts.Get("UI/WeatherActivity/HangItUp"), Role.Soft, 0.5f).FromTopLeft(40, 26, 670, 32),
            Ui.Button(Texts.Get("UI/WeatherActivity/Shop"), Theme.Calm, ShopBtnOnClick)
                .Named("BtnShop")
                .As(out m_Shop)
                .FromTopLeft(215, 66, 320, 72)
        );
        // Fills the same scene as the lines, so FillHandle can pass it the coordinates of an item
        // unchanged.
        rewardPreviewObj = page.Scene.Add(new RewardPreview().Stretched());
    }

    private static WeatherActivity Activity => ActivityMgr.Instance.Get<WeatherActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Hides a preview that was left open when the page was last closed.
        rewardPreviewObj.ActiveSelf = false;
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_Shop, "Shop") { StartNode = Activity.RedDot, Corner = new Vector2(4, 4) }
        );
        RefreshView();
    }

    protected override void RefreshView()
    {
        m_Lines.DestroyChildren();
        // A missing info gives an empty list, and so a page without lines instead of an exception.
        var fills = Activity.ActivityInfo?.fillList ?? [];
        for (int i = 0; i < fills.Count; i++)
        {
            // The integer division picks the line and must come before the multiplication: index 4
            // gives 4 / 3 = 1, so top is 174 + 286 = 460.
            float top = c_Top + i / c_ItemsPerLine * c_LineHeight;
            // True for the first item of each line, so a line is added only when something hangs
            // on it.
            if (i % c_ItemsPerLine == 0)
            {
                m_Lines.Add(ActivitySurfaces.WashingLine(top));
            }

            var fill = fills[i];
            // The centre of the item, 138, 375 or 612. An item is 184 wide, so its left edge lies
            // 92 before that. Being declared inside the loop, fill, x and top keep their own
            // values for each tap handler.
            float x = 138 + i % c_ItemsPerLine * c_StepX;
            m_Lines.Add(new WeatherActivityItem(fill, () => FillHandle(fill, x, top)).FromTopLeft(x - 92, top));
        }
    }

    private static void ShopBtnOnClick()
    {
        // Judged at each tap, since the page may stay open until the activity ends. A missing info
        // counts as an end time of 0.
        if (TimeUtility.JudgeTime(Activity.ActivityInfo?.EndTime ?? 0))
        {
            GameEntry.UI.OpenUIForm(UIFormId.WeatherShopForm);
        }
    }

    private void FillHandle(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill, float x, float y)
    {
        // Must be tested first: a filled item can be in the handbook as well, and would otherwise
        // be sent to the server again.
        if (fill.IsFill)
        {
            GameEntry.UI.OpenItemAccessForm(fill.ConfigId);
        }
        else if (WeatherActivity.IsItemFound(fill))
        {
            Activity.C_ACTIVITY_TIME_LIMIT_WEATHER_FILL(fill.Id);
        }
        else
        {
            // Here x is the centre of the item, and y + 150 lies within its height of 224.
            rewardPreviewObj.Show(RewardInfoManager.ParseRewardString(fill.Reward), x, y + 150);
        }
    }
}

/// <summary>A place on a washing line: its item is unknown, can be hung up, or hangs there.</summary>
public sealed class WeatherActivityItem : Button
{
    /// <summary>
    /// The look is settled here once. A later change of the fill shows only when RefreshView builds
    /// new items.
    /// </summary>
    public WeatherActivityItem(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill, Action callback)
        : base(nameof(WeatherActivityItem))
    {
        SizeDelta = Preferred = new Vector2(184, 224);
        bool isReady = !fill.IsFill && WeatherActivity.IsItemFound(fill);
        // The reward string must hold at least one reward, as the first is shown on the pill.
        var gift = RewardInfoManager.ParseRewardString(fill.Reward)[0];
        this.With(
            new Surface("Pegged", ActivitySurfaces.Pegged, 24)
            {
                Color = fill.IsFill ? Theme.Calm : Colors.Rgb(0xC4B4E8),
                Variant = isReady ? 1 : 0,
            }.Stretched(),
            Ui.Picture(
                    fill.IsFill ? UIExtension.GetUIEntityAssetName(fill.ConfigId) : $"Activity/Weather/1/{(isReady ? "fill" : "lock")}",
                    100
                )
                .FromTopLeft(42, 62, 100),
            Ui.OutlinedText(GameResourceMgr.GetResourceName(fill.ConfigId), 20, Theme.Ink).FromTopLeft(14, 30, 156, 28),
            Ui.Pill(UIExtension.GetUIEntityAssetName(gift.configId), GameResourceMgr.GetResourceNumText(gift.configId, gift.Count), 40)
                .AtAnchor(0.5f, 0, 0, -4)
        );
        // At most one mark is added: a tick when filled, a dot when ready, or the weather as a
        // hint while the item is not found. Without a matching weather there is no mark.
        if (fill.IsFill)
        {
            Add(Ui.Tick(44).AtAnchor(1, 0, 6, 24));
        }
        else if (isReady)
        {
            Add(new RedDot().AtAnchor(1, 1, 2, -10));
        }
        else if (WeatherActivity.WeatherOf(fill) is { } weather)
        {
            Add(Ui.Picture($"WeatherIcon/{weather.IconPath}", 58).FromTopLeft(122, 120, 58));
        }

        Clicked += callback;
    }
}

/// <summary>
/// Both properties ask ActivityMgr at each read, so the form keeps no reference to the activity or
/// its packs.
/// </summary>
public sealed class WeatherShopForm()
    : ActivityShopForm(
        Texts.Get("UI/WeatherActivity/Shop"),
        Scenery.Shore,
        Species.Honeybop,
        Texts.Get("UI/WeatherActivity/Whistle"),
        "WeatherShopAds"
    )
{
    protected override ActivityBase Activity => ActivityMgr.Instance.Get<WeatherActivity>();
    protected override ActivityPacks Packs => ActivityMgr.Instance.Get<WeatherActivity>().Packs;
}
