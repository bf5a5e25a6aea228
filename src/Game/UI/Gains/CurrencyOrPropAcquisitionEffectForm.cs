/*
 * Shows gains as icons that fly across the screen. PlayIncomeAnim drops what isn't to be shown,
 * groups the rest by the purse that Columns finds, and hands each group to Fly with a target and
 * an action for the arrival. Without a purse the target is a fixed place for experience or the
 * backpack, which slides in for the occasion.
 */
namespace Vantry.Game;

/// <summary>Gains fly from where they come from to the purse that counts them; what has none goes into the bag.</summary>
public sealed class CurrencyOrPropAcquisitionEffectForm : UGuiForm
{
    private const int c_Exp = 7, c_MostIcons = 10;
    private readonly Image m_Backpack = Ui.Picture("MainUI/Function/Backpack", 110).Named("Backpack");
    private Owned? m_BackpackMotion;

    /// <summary>There from the login on.</summary>
    public static CurrencyOrPropAcquisitionEffectForm? Instance { get; private set; }

    /// <param name="start">From the middle of the screen.</param>
    public void PlayIncomeAnim(Vector2 start, IEnumerable<CommonRewardInfo> gains)
    {
        var columns = Columns();
        // Gains without a purse share the key null and so form one group. ToArray completes the
        // grouping before the first icon flies.
        foreach (var group in gains.Where(IsShown).GroupBy(gain => columns.GetValueOrDefault((CurrencyType)gain.configId)).ToArray())
        {
            if (group.Key is { } column)
            {
                Fly([.. group], start, column.Position, column.PlayCurrencyUpdateEffect);
            }
            else if (group.FirstOrDefault(static gain => gain.configId == c_Exp) is { } exp)
            {
                // Experience has a fixed target and nothing to play on arrival.
                Fly([exp], start, new Vector3(-311, Rect.Bottom - 64, 0), static () => { });
            }
            else
            {
                // The bag comes in as the icons set out and leaves when the first of them arrives.
                SlideBackpack(0);
                Fly([.. group], start, new Vector3(Rect.Left + 70, 0, 0), () => SlideBackpack(-160));
            }
        }
    }

    protected override UINode Build()
    {
        var form = new UINode("Content");
        form.Stretch();
        form.Add(m_Backpack.At(0, 0.5f, -160).Hidden());
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Set only while the form is open, so callers must reckon with null.
        Instance = this;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Instance = null;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// A gain without a currency definition is left out too, as the pattern doesn't match null.
    /// </summary>
    private static bool IsShown(CommonRewardInfo gain) =>
        GameEntry.ConfigTable.Tables.GetConfigIdType(gain.configId) == ConfigIdType.CurrencyId
        && GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(gain.configId) is { UnshowFly: false };

    // The purse of the topmost form counts.
    private static Dictionary<CurrencyType, CommonCurrencyOrPropsColumn> Columns()
    {
        Dictionary<CurrencyType, CommonCurrencyOrPropsColumn> columns = [];
        // The order decides: TryAdd keeps the first purse found for a currency, so one in a dialog
        // wins over one in the main group.
        foreach (var group in (ReadOnlySpan<UIGroupId>)[UIGroupId.Dialog, UIGroupId.Default, UIGroupId.Main])
        {
            foreach (var column in GameEntry.UI.GetUIGroup(group).Forms.OfType<UGuiForm>().SelectMany(static form => form.m_CommonCurrencyOrPropsColumns))
            {
                columns.TryAdd(column.CurrencyType, column);
            }
        }
        return columns;
    }

    private void Fly(CommonRewardInfo[] gains, Vector2 start, Vector3 target, Action onArrival)
    {
        // Large gains are scaled down together. For 60 and 40 the divisor is 5, which gives 12
        // icons, cut to 10, and 8. The flight covers 900 units a second within its limits, so 450
        // units take 0.5 s.
        float divisor = MathF.Max(gains.Sum(static gain => gain.Count) / 20f, 1), time = Math.Clamp(Vector2.Distance(start, target.ToVector2()) / 900, 0.25f, 1.2f);
        // Shared by all icons of this call, so onArrival runs once, with the first to land.
        bool hasArrived = false;
        foreach (var gain in gains)
        {
            // Even the smallest gain gets one icon.
            int icons = Math.Clamp((int)(gain.Count / divisor), 1, c_MostIcons);
            for (int i = 0; i < icons; i++)
            {
                var icon = Add(Ui.Picture(UIExtension.GetUIEntityAssetName(gain.configId), 64).At(0.5f, 0.5f, start.X, start.Y));
                icon.LocalScale = Vector3.Zero;
                // Next excludes its upper bound, so offsets run from -45 to 45. They part icons
                // that all start from one point.
                var spread = new Vector3(Random.Shared.Next(-45, 46), Random.Shared.Next(-45, 46), 0);
                icon.ScaleTo(1, 0.35f).SetEase(Eases.OutQuart);
                icon.Scope.Sequence()
                    .Append(icon.MoveTo(icon.LocalPosition + spread, 0.4f).SetEase(Eases.OutQuart))
                    .Append(icon.MoveTo(ToLocal(target.ToVector2()).ToVector3(), time).SetEase(Eases.InQuad))
                    .OnComplete(() =>
                    {
                        icon.Destroy();
                        if (!hasArrived)
                        {
                            hasArrived = true;
                            onArrival();
                        }
                    });
            }
        }
    }

    private void SlideBackpack(float x)
    {
        // Two slides at once would both write the position. The new one starts from wherever the
        // bag is now.
        m_BackpackMotion?.End();
        // Needed for both directions; at the end the bag stays active at 0 and is switched off at
        // -160.
        m_Backpack.ActiveSelf = true;
        // A wide window shows what lies beside the interface.
        m_BackpackMotion = WhileOpen.Tween(m_Backpack.AnchoredPosition.X, x, 0.5f, value => m_Backpack.AnchoredPosition = new Vector2(value, 0))
            .SetEase(Eases.OutSine).OnComplete(() => m_Backpack.ActiveSelf = x >= 0);
    }
}
