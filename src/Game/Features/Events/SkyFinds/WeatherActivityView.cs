using Activity;

namespace Vantry.Game;

/// <summary>The page of the weather collection: three washing lines under a rainbow, with room for nine items.</summary>
public sealed class WeatherActivityView : ActivityUISubView
{
    private const int c_PerLine = 3;
    private const float c_Sheet = 316;
    private const float c_Top = 150;
    private const float c_Line = 286;
    private const float c_Step = 237;

    private readonly UINode m_Lines;
    private readonly RewardPreview rewardPreviewObj;
    private readonly FaceButton m_Shop;

    public WeatherActivityView()
    {
        var place = Add(new Place(Texts.Get("Function/WeatherActivity"), Scenery.Shore with
        {
            Sky = Colors.Rgb(0x8CC4F0), Low = Colors.Rgb(0xFFE6D8), Ground = Theme.GrassB, Depth = 420,
            Props = "Thing/Bush@0.04,300*1.6 Thing/PinkTree@0.97,330*2 Thing/Flowers@0.1,170*1.6"
        }, c_Sheet) { Close = CloseForm });
        place.Add(TimeLeft().Put(18, 24));
        place.Add(Help("WeatherActivity").Put(22, 78, 56, 56));
        place.Stage.With(new Surface("Rainbow", WeekSurfaces.Rainbow).Put(-30, 110, 810, 560), new UINode("Lines").As(out m_Lines).Over());
        place.Sheet.With(Ui.Text(Texts.Say("天气带来的东西，见过就能挂上去。"), Role.Soft, 0.5f).Put(40, 26, 670, 32),
            Ui.Button(Texts.Say("天气小铺"), Theme.Calm, ShopBtnOnClick).Named("BtnShop").As(out m_Shop).Put(215, 66, 320, 72));
        rewardPreviewObj = place.Stage.Add(new RewardPreview().Over());
    }

    private static WeatherActivity Activity => ActivityMgr.Instance.Get<WeatherActivity>();

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        rewardPreviewObj.ActiveSelf = false;
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(m_Shop, "Shop") { StartNode = Activity.RedDot, Corner = new Vector2(4, 4) });
        RefreshView();
    }

    protected override void RefreshView()
    {
        m_Lines.DestroyChildren();
        var fills = Activity.ActivityInfo?.fillList ?? [];
        for (int i = 0; i < fills.Count; i++)
        {
            float top = c_Top + i / c_PerLine * c_Line;
            if (i % c_PerLine == 0)
            {
                m_Lines.Add(new Surface("Rope", ActivitySurfaces.Rope, 40).Put(-10, top, 770, 30));
            }

            var fill = fills[i];
            float x = 138 + i % c_PerLine * c_Step;
            float y = top + (i % c_PerLine == 1 ? 28 : 22);
            m_Lines.Add(new WeatherActivityItem(fill, () => FillHandle(fill, x, y)).Put(x - 92, y));
        }
    }

    private static void ShopBtnOnClick()
    {
        if (TimeUtility.JudgeTime(Activity.ActivityInfo?.EndTime ?? 0))
        {
            GameEntry.UI.OpenUIForm(UIFormId.WeatherShopForm);
        }
    }

    private void FillHandle(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill, float x, float y)
    {
        if (fill.IsFill)
        {
            GameEntry.UI.OpenItemAccessForm(fill.ConfigId);
        }
        else if (WeatherActivity.IsMet(fill))
        {
            Activity.C_ACTIVITY_TIME_LIMIT_WEATHER_FILL(fill.Id);
        }
        else
        {
            rewardPreviewObj.Show(RewardInfoManager.ParseRewardString(fill.Reward), x, y + 150);
        }
    }
}

/// <summary>A place on a washing line: its item is unknown, can be hung up, or hangs there.</summary>
public sealed class WeatherActivityItem : Button
{
    public WeatherActivityItem(ACTIVITY_TIME_LIMIT_WEATHER_FILL fill, Action callback) : base(nameof(WeatherActivityItem))
    {
        SizeDelta = Preferred = new Vector2(184, 224);
        bool isReady = !fill.IsFill && WeatherActivity.IsMet(fill);
        var gift = RewardInfoManager.ParseRewardString(fill.Reward)[0];
        this.With(new Surface("Pegged", ActivitySurfaces.Pegged, 24) { Color = fill.IsFill ? Theme.Calm : Colors.Rgb(0xC4B4E8), Variant = isReady ? 1 : 0 }.Over(),
            Ui.Picture(fill.IsFill ? UIExtension.GetUIEntityAssetName(fill.ConfigId) : $"Activity/Weather/1/{(isReady ? "fill" : "lock")}", 100).Put(42, 62, 100),
            Ui.Shout(GameResourceMgr.GetResourceName(fill.ConfigId), 20, Theme.Ink).Put(14, 30, 156, 28),
            Ui.Pill(UIExtension.GetUIEntityAssetName(gift.configId), GameResourceMgr.GetResourceNumText(gift.configId, gift.Count), 40).At(0.5f, 0, 0, -4));
        if (fill.IsFill)
        {
            Add(Ui.Tick(44).At(1, 0, 6, 24));
        }
        else if (isReady)
        {
            Add(new RedDot().At(1, 1, 2, -10));
        }
        else if (WeatherActivity.WeatherOf(fill) is { } weather)
        {
            Add(Ui.Picture($"WeatherIcon/{weather.IconPath}", 58).Put(122, 120, 58));
        }

        Clicked += callback;
    }
}

public sealed class WeatherShopForm() : ActivityShopForm(Texts.Say("天气小铺"), Scenery.Shore, "1012", Texts.Say("天气不对？吹声哨子。"), "WeatherShopAds")
{
    protected override ActivityBase Activity => ActivityMgr.Instance.Get<WeatherActivity>();
    protected override ActivityPacks Packs => ActivityMgr.Instance.Get<WeatherActivity>().Packs;
}
