using MergeItem;

namespace Vantry.Game;

/// <summary>The star of an item, and what the item can do with it.</summary>
public class StarUpCtrl
{
    private const float c_JumpSeconds = 0.9f;
    private const float c_VisitorScale = 0.75f;

    private static readonly Vector2 s_BeforeTheDoor = new(-70, -40);

    /// <summary>Null when the item has left the map.</summary>
    public ItemCtrl? ItemCtrl { get; private set; }
    public StarUpInfo Info { get; private set; } = null!;

    /// <summary>The row of the item's present star.</summary>
    public DRStarUpDef StarUpDef { get; private set; } = null!;

    protected bool IsPlaying { get; set; }
    protected ItemEntity? Entity => ItemCtrl?.Entity is { Available: true } entity ? entity : null;

    /// <summary>Null for kinds without stars.</summary>
    public static StarUpCtrl? Create(ItemCtrl item)
    {
        if (GameEntry.ConfigTable.Tables.DTStarUpDef.GetOrDefault(item.ItemDef.ID) is not { } row)
        {
            return null;
        }

        StarUpCtrl stars = item.ItemDef.KeyChain switch
        {
            Chain.CarpPond => new TukStarUpCtrl(),
            Chain.LuckyHouse => new CaiShenHouseStarUpCtrl(),
            Chain.MirrorHouse => new MirrorHouseStarUpCtrl(),
            _ => new StarUpCtrl(),
        };

        stars.ItemCtrl = item;
        stars.StarUpDef = row;
        stars.Info = StarUpMgr.Instance.GetOrAddStarUpInfo(item.ItemDef.KeyChain);
        item.OnEntityHide += stars.OnEntityHide;
        stars.Init();
        return stars;
    }

    public void Release()
    {
        OnEntityHide();
        ItemCtrl = null;
    }

    /// <summary>Opens the form that shows what the stars bring.</summary>
    public void OpenStarUpForm() => GameEntry.UI.OpenUIForm(UIFormId.StarUpForm, this);

    /// <summary>Plays the scene that only this kind of item has.</summary>
    public virtual void PlayInteractiveAnim() { }

    /// <summary>Plays that scene in a form. For kinds without a scene, <c>onComplete</c> isn't called.</summary>
    /// <param name="figureId">The id of the player's figure in the scene; 0 for none.</param>
    public static void PlayInteractiveAnimUIDemo(
        DRItemDef itemDef,
        UIEntityItem itemFigure,
        UINode anchor,
        out int figureId,
        Action onComplete
    )
    {
        figureId = 0;
        if (itemDef.KeyChain is not (Chain.CarpPond or Chain.LuckyHouse))
        {
            return;
        }

        if (itemDef.KeyChain == Chain.LuckyHouse)
        {
            itemFigure.ChangeAnima(ElfBody.Interact);
            figureId = GameEntry.UIEntity.OpenUIEntity(
                GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
                new UIEntityItemParam
                {
                    parent = anchor,
                    ScaleFactor = itemDef.UIScale,
                    OnOpen = role => BurnIncense(role, onComplete),
                }
            );

            return;
        }

        float ground = itemFigure.AnchoredPosition.Y;
        void Move(float y) => itemFigure.AnchoredPosition = itemFigure.AnchoredPosition with { Y = y };
        itemFigure.WhileOpen.Tween(ground, ground + 120, c_JumpSeconds / 2, Move).SetEase(Eases.OutQuad).SetLoops(2, LoopType.Yoyo);
        itemFigure.WhileOpen.Delay(c_JumpSeconds, onComplete);
    }

    // The player's figure appears, bows at the door and disappears.
    private static void BurnIncense(UIEntityItem role, Action onComplete)
    {
        RoleMgr.Instance.UpdateUIPlayerRole(role, [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values], isHaveBase: true);
        role.AnchoredPosition += s_BeforeTheDoor;

        // Mirrored, so that the figure faces the house.
        role.LocalScale *= new Vector3(-c_VisitorScale, c_VisitorScale, 1);
        float seconds = 0;
        foreach (string name in (string[])[ElfBody.Appear, ElfBody.Worship, ElfBody.Disappear])
        {
            role.WhileOpen.Delay(seconds, () => role.Figure?.SetAnimation(name, loops: false));
            seconds += role.Figure?.GetDuration(name) ?? 0;
        }

        role.WhileOpen.Delay(seconds, onComplete);
    }

    /// <summary>The id of a random small game for this item; 0 if it has none.</summary>
    public int GetMinigameId()
    {
        var type = Info.RowOf(Info.MinigameStar)?.MiniGame;
        var games = GameEntry.ConfigTable.Tables.DTMiniGameInfo.DataList.FindAll(row => row.GameType == type);
        return games.Count == 0 ? 0 : games[Random.Shared.Next(games.Count)].ID;
    }

    /// <summary>Reports the rating that the player has reached in the item's game.</summary>
    public void PlayMinigame(MiniGameRating gameRating, Action onComplete)
    {
        if (Info.HighestMinigameRating > MiniGameRating.A && !Claim(Info.MinigameStar, onComplete, (int)gameRating))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/WritingResult"));
        }
    }

    /// <summary>Claims the reward for a rating.</summary>
    public void ReceiveMinigameReward(MiniGameRating gameRating, Action onComplete)
    {
        if (gameRating >= Info.HighestMinigameRating && !Claim(Info.MinigameStar, onComplete, rewardRank: (int)gameRating))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/FetchingReward"));
        }
    }

    public void SummonWeather()
    {
        if (WeatherMgr.Instance.SummonNextWeatherId != 0)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WeatherWaits);
            return;
        }

        Claim(Info.SummonWeatherStar);
    }

    /// <summary>Handles the effect of a star. Its gains have already been added.</summary>
    public virtual void OnStarUpEffect(S_ITEM_STAR_UP_EFFECT reply)
    {
        if (reply.Star == Info.MinigameStar)
        {
            OnPlayed(reply);
            GameEntry.Event.Fire(this, StarUpCtrlUpdateEventArgs.Create(this, Info.MinigameStar));
        }

        if (reply.Star == Info.SummonWeatherStar)
        {
            WeatherMgr.Instance.UpdateSummmonData(reply.WeatherId, reply.WeatherStartTime, reply.WeatherEndTime);
            GameEntry.UI.OpenUIForm(UIFormId.WeatherSummonAnimForm, Info.RowOf(Info.SummonWeatherStar)?.WeatherCall ?? 0);
            GameEntry.Event.Fire(this, StarUpCtrlUpdateEventArgs.Create(this, Info.SummonWeatherStar));
        }

        if (reply.Star == Info.InteractiveStar)
        {
            if (reply.Resource != null && RewardInfoManager.GetRewardInfo(reply.Resource) is { Count: > 0 } gains)
            {
                Info.ReceiveRewardStars.Add(Info.InteractiveStar);
                RewardInfoManager.OpenRewardInfo(gains);
            }

            GameEntry.Event.Fire(this, StarUpCtrlUpdateEventArgs.Create(this, Info.InteractiveStar));
        }
    }

    protected virtual void Init()
    {
        // Items on a friend's map don't count for the player.
        if (!MapMgr.Instance.isFriendMap)
        {
            Info.SetHighestStar(StarUpDef.Star);
        }
    }

    protected virtual void OnEntityHide() => IsPlaying = false;

    protected bool Claim(int star, Action? onDone = null, int rank = 0, int rewardRank = 0) =>
        StarUpMgr.Instance.Claim(
            new C_ITEM_STAR_UP_EFFECT
            {
                ItemId = ItemCtrl!.ItemId,
                Star = star,
                Rank = rank,
                RewardRank = rewardRank,
            },
            onDone
        );

    /// <summary>Claims the reward that the item gives the first time it is played with.</summary>
    protected void AskForThanks()
    {
        if (ItemCtrl != null && !Info.IsReceivedReward(Info.InteractiveStar))
        {
            Claim(Info.InteractiveStar);
        }
    }

    private void OnPlayed(S_ITEM_STAR_UP_EFFECT reply)
    {
        if (reply.Rank > 0)
        {
            Info.SetHighestMinigameRating((MiniGameRating)reply.Rank);
        }

        if (reply.RewardRank > 0)
        {
            Info.SetReceivedRewardMinigameRating((MiniGameRating)reply.RewardRank);
            RewardInfoManager.OpenRewardInfo(reply.Resource);
        }
    }
}
